export { beforeLogOut, callServer, logout, logOutCount, refreshTokens } from './authCommands'
export * from './authState'
