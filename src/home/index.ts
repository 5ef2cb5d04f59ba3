const Waiting = () => null
export { Waiting as HomeScreen, Waiting as ResetSearchProgress }
