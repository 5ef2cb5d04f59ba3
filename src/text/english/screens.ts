import { appConfig } from '../../platform/appConfig'
import { contact } from '../contact'
import { logout } from './dialogs'

const product = appConfig.name
const changeable = 'This can be changed at any time through settings.'
/** The name of a button, which a text on another screen quotes. */
const linkAccount = 'Link my account to Orvane'

const screens = {
  signIn: {
    header: 'Welcome',
    headerBottom: `to ${product}`,
    requireTavrinIDLogin: 'We require an Orvane account to log in to our apps.',
    noOrvaneTavrinIDAccount: `Need to link your existing ${product} account to Orvane?`,
    emailPlaceholder: 'Email',
    passwordPlaceholder: 'Password',
    login: 'Login',
    loginWithOrvane: 'Log in with Orvane',
    forgotPassword: 'Forgot Password',
    incorrect: 'Incorrect password',
    noBasicAuth: 'Missing basic auth header',
    noConnection: 'No connection',
    claimOrvaneAccount: linkAccount,
    SelectEnv: 'Select Environment',
    envs: 'Environments',
  },
  forgotPassword: {
    header: 'Forgot your password?',
    emailPlaceholder: 'Email',
    emailLabel: 'Enter your email',
    submit: 'Next',
    error: 'An error occurred',
  },
  registerWithMarlowen: {
    header: product,
    text: `You've successfully logged in to your Orvane account. This account doesn't have access to ${product} yet.`,
    haveMLWAccountTextHeader: `\n\nIf you already have a ${product} account`,
    haveMLWAccountText: `, tap “${linkAccount}” on the login page to link your MLW and Orvane accounts.`,
    noMLWAccountTextHeader: `\n\nIf you do not have a ${product} account`,
    noMLWAccountText:
      `, visit ${contact.productSite} in your mobile browser and Register with ${product} account using the email that ` +
      'matches your Orvane account.',
  },
  ForgotPasswordEmailSent: {
    header: 'Check your email',
    login: 'Log in',
    text:
      'We’ve sent your password reset email — it’s valid for 24 hours. \n\n' +
      'If you don’t see an email in the next few minutes, please double check that you’ve entered the correct email ' +
      'address.',
  },
  settings: {
    title: 'Settings',
    offline: 'Work offline',
    photo: 'Photo syncing',
    biometrics: 'Biometrics',
    biometrics_ios: 'Biometrics',
    biometrics_android: 'Biometrics',
    face: 'Facial Recognition',
    face_ios: 'Face ID',
    face_android: 'Facial Recognition',
    fingerprint: 'Fingerprint',
    fingerprint_ios: 'Touch ID',
    fingerprint_android: 'Fingerprint',
    date: 'Date format',
    about: 'About',
    productions: 'Switch Productions',
    departments: 'Choose Departments',
  },
  createPin: {
    firstTitle: 'Create a PIN',
    secondTitle: 'Reenter PIN',
    mismatched: 'PINs did not match. Please enter again.',
    biometricsTitle: 'Biometric Authentication',
    biometrics: `Log in using biometrics instead of your ${product} pin? ${changeable}`,
    biometrics_ios: `Log in using biometrics instead of your ${product} pin? ${changeable}`,
    biometrics_android: `Log in using biometrics instead of your ${product} pin? ${changeable}`,
    face: `Log in using facial recognition instead of your ${product} pin? ${changeable}`,
    face_ios: `Log in using Face ID instead of your ${product} pin? ${changeable}`,
    face_android: `Log in using facial recognition instead of your ${product} pin? ${changeable}`,
    fingerprint: `Log in using your fingerprint instead of your ${product} pin? ${changeable}`,
    fingerprint_ios: `Log in using Touch ID instead of your ${product} pin? ${changeable}`,
    fingerprint_android: `Log in using your fingerprint instead of your ${product} pin? ${changeable}`,
  },
  enterPin: {
    title: 'Enter PIN',
    mismatched: 'Incorrect PIN.',
    forgetPin: 'Forgot PIN',
  },
  initialSync: {
    title: "We're syncing your show, please be patient.",
  },
  selectEpisodic: {
    title: 'Choose show',
  },
  selectProductions: {
    title: 'Choose episodes',
    confirm: 'Confirm',
  },
  mainMenu: {
    untaggedPhotos: 'Untagged Photos',
    logout: 'Log out',
    episodes: 'Episodes',
    episode: 'Episode',
    home: 'Home',
    scenes: 'Scenes',
    characters: 'Characters',
    actors: 'Actors',
    changes: 'Changes',
    inventory: 'Inventory',
    makeup: 'Makeup Looks',
    hair: 'Hair Looks',
    sets: 'Sets',
    untagged: 'Untagged Photos',
    sync: 'Syncing Status',
    help: 'Help',
  },
  syncingStatus: {
    title: 'Syncing Status',
    lastSynced: 'Last Synced:',
    changesOnDevice: 'Changes on Device:',
    fullChangeLog: 'Full Change Log',
    hideChangeLog: 'Hide Change Log',
    noChanges: 'No changes',
    appVersion: 'App Version:',
    userId: 'User ID:',
    episodicId: 'Episodic ID:',
    photosToUpload: 'Photos to Upload',
    photosToDownload: 'Photos to Download',
    syncNow: 'Sync Now',
    cancelSyncingPictures: 'Cancel Syncing Pictures',
    processingImages: 'Processing images',
  },
  switchEpisodic: {
    title: 'Switch Productions',
    notDownloaded:
      'This Production has not been downloaded to your device. ' +
      'Please disable Work Offline mode in order to access this Production.',
  },
  switchProductions: {
    confirm: 'Confirm',
  },
  switchEpisodes: {
    error: 'At least one episode must always be selected',
  },
  logout,
  workOfflineSettingScreen: {
    title: 'work offline',
    checkboxText: 'Enable work offline mode',
    description:
      'While working offline, the app will not sync unless you sync manually. This means that changes made to ' +
      'your team while working offline will not sync to your team until you sync manually.\n\n' +
      'We do not recommend working offline for more than 24 hours.',
  },
  touchIDSettingScreen: {
    checkboxText: {
      face: 'Enable facial recognition for login',
      face_ios: 'Enable Face ID for login',
      face_android: 'Enable facial recognition for login',
      fingerprint: 'Enable fingerprint for login',
      fingerprint_ios: 'Enable Touch ID for login',
      fingerprint_android: 'Enable fingerprint for login',
      biometrics: 'Enable biometrics for login',
      biometrics_ios: 'Enable biometrics for login',
      biometrics_android: 'Enable biometrics for login',
    },
    description: {
      face: `Log in using facial recognition instead of your ${product} pin.`,
      face_ios: `Log in using Face ID instead of your ${product} pin.`,
      face_android: `Log in using facial recognition instead of your ${product} pin.`,
      fingerprint: `Log in using your fingerprint instead of your ${product} pin.`,
      fingerprint_ios: `Log in using Touch ID instead of your ${product} pin.`,
      fingerprint_android: `Log in using your fingerprint instead of your ${product} pin.`,
      biometrics: `Log in using biometrics instead of your ${product} pin.`,
      biometrics_ios: `Log in using biometrics instead of your ${product} pin.`,
      biometrics_android: `Log in using biometrics instead of your ${product} pin.`,
    },
  },
  photosToUpload: {
    title: 'PHOTOS TO UPLOAD',
  },
  photoSyncingSettingScreen: {
    title: 'photo syncing',
    checkboxFullSizeImageText: 'Use full-size images',
    descriptionFullSizeImage:
      'Please note enabling full-size images will cause photos to upload more slowly, and will use more data.',
    checkboxWifiZelText: 'Sync photos on Wi-Fi only',
    descriptionWifiSync: 'Photos will not sync over cellular data connection.',
  },
  dateFormatSettingScreen: {
    title: 'date format',
    checkboxDateUsText: 'MM/DD/YYYY',
    checkboxDateIntText: 'DD/MM/YYYY',
    description: 'Changing the date format will update all dates across the app.',
  },
  aboutSettingScreen: {
    title: 'about',
    version: `${product} Version `,
    description: `${product} is a product of Orvane.`,
  },
  helpSettingScreen: {
    title: 'help',
    callTitle: 'call us',
    callLink: contact.supportPhone,
    callDescription: 'Monday-Friday, 6AM - 6PM PT',
    emailTitle: 'email us',
    emailLink: contact.supportMail,
    helpCenterTitle: 'Help Center',
    helpCenterLink: 'Click here to go to our Help Center',
    orVisit: 'or visit',
    resetSearch: 'Reset Search',
    resetSearchSuccess: 'The search index has been reset',
    resetSearchMessage: 'Tap here if search has bad results',
    supportLink: contact.supportSite,
    resetSearchPrompt: 'Resetting Search',
    resetSearchGenericError: 'Unable to reset characters search',
    imageUploadFailedLink: 'For more info click ',
    clickHere: 'here',
  },
  noConnection: {
    title: 'No connection',
    body:
      'Your device is not making a connection to our servers. ' +
      'Please check that your cellular connection is on in your device’s settings. \n' +
      'If you need help, please contact us.',
    callUs: 'Call us',
    hours: 'Monday-Friday, 6AM - 6PM PT',
    emailUs: 'Email us',
  },
  switchDepartments: {
    CM: 'Costume Department',
    PR: 'Prop Department',
    MU: 'Makeup Department',
    SET: 'Set Department',
    HA: 'Hair Department',
    title: 'Choose Departments',
    noDepartments: 'You have not been added to a Department yet',
  },
  addPropsToCharacterSceneForm: {
    title: 'Add Existing Prop',
    error: 'There was an error adding the props(s) to the scene and character.',
  },
  characterIndex: {
    title: 'CHARACTERS',
    primaryTitle: 'PRINCIPAL CHARACTERS',
    backgroundTitle: 'BACKGROUND CHARACTERS',
  },
  changeIndex: {
    title: 'CHANGES',
    noChanges: 'This Character has no Changes',
  },
  haChangeIndex: {
    title: 'Hair Looks',
    noChanges: 'This Character has no Looks',
  },
  muChangeIndex: {
    title: 'Makeup Looks',
    noChanges: 'This Character has no Looks',
  },
  inventoryIndex: {
    title: 'Inventory',
    unassignedInventory: 'UNASSIGNED INVENTORY',
    characterClosets: 'CHARACTER CLOSETS',
    sets: 'SETS',
    noResultsCostumes: 'This Character has no Items',
    noResultsProps: 'This Character has no Props',
    noResultsSets: 'This Set has no Set Pieces',
    noResultsUnassigned: 'No results found.',
    confirmDelete: 'Confirm Delete',
    removeConfirm: 'Are you sure you want to delete {{itemName}}?',
    undo: 'This cannot be undone.',
  },
  characterView: {
    gallery: {
      title: 'Gallery',
      sort: {
        changeLook: 'Change/Look',
        scriptDay: 'Script Day',
        scene: 'Scene',
      },
      untagged: 'Not tagged to any',
      noScriptDay: 'No Specified Script Day',
      additional: 'Additional Character Pictures',
      changes: 'Changes',
      looks: 'Looks',
    },
    details: {
      title: 'Details',
    },
    scenes: {
      title: 'Scenes',
      add: 'Add character to scenes',
      addExistingOne: 'Add ',
      addExistingTwo: 'To Scenes',
      removeCharTitle: 'Remove Character from Scene?',
      removeCharDesc: ' Are you sure you want to remove {{CharNumber}} {{CharName}} from this Scene?',
      removeCharError: 'There was an error removing the character from the scene.',
    },
    looks: {
      ha_title: 'Hair Looks',
      mu_title: 'Makeup Looks',
    },
    props: {
      title: 'Props Closet',
      personalProps: 'Personal Props',
      otherProps: 'Other Props',
      addNew: 'Add New Prop',
      addExisting: 'Add Existing Prop',
      addExistingLabel: 'ADD PROP TO',
      addExistingError: "There was an error adding the prop(s) to the character's closet.",
    },
    items: {
      title: 'Costume Closet',
      listHeader: 'Costume Items',
      addExistingLabel: 'ADD ITEM TO',
      addExistingError: "There was an error adding the item(s) to the character's closet.",
    },
    changes: {
      episode: 'Episode',
      title: 'Changes',
    },
  },
  setView: {
    details: {
      title: 'Details',
    },
    setPieces: {
      title: 'Set Pieces',
      addNew: 'Add New Set Piece',
      addExisting: 'Add Existing Set Piece',
    },
    scenes: {
      title: 'Scenes',
    },
    gallery: {
      title: 'Gallery',
      establishing: 'Establishing Photos',
      noScene: 'No Scene',
    },
  },
  changeLookView: {
    details: {
      title: 'Details',
    },
    items: {
      title: 'Items',
      add: 'Add New Item',
      addExisting: 'Add Existing Item',
      addExistingLabel: 'ADD ITEM TO CHANGE {{changeNum}}',
      addExistingError: 'There was an error adding the item(s) to the change.',
    },
    scenes: {
      title: 'Scenes',
    },
    moreInfo: {
      title: 'More Info',
    },
    gallery: {
      title: 'Gallery',
    },
  },
  actorIndex: {
    title: 'Actors',
  },
  setIndex: {
    title: 'Sets',
    noResults: 'No results found.',
  },
  actorView: {
    details: {
      title: 'Details',
    },
    sizes: {
      title: 'Costume Sizes',
    },
    info: {
      title: 'Actor Info',
    },
    error: {
      updateActor: 'Error editing Actor',
    },
  },
  VisibilityBrandFields: {
    title: 'CHOOSE FIELDS TO DISPLAY',
  },
  EditSceneView: {
    title: 'EDIT SCENE',
    senceNumberRequired: 'Scene Number is required',
    description: 'DESCRIPTION',
    descriptionPlaceholder: 'Description of the Scene',
    scriptLocationPlaceholder: 'Choose a Script Location',
    scriptLocation: 'SCRIPT LOCATION',
    scriptDay: 'SCRIPT DAY',
    scriptDayNumber: '#',
    scriptDayMonth: 'MM',
    scriptDayYear: 'YY',
    shootDatePlaceholder: 'Choose a Shoot Date',
    shootDate: 'SHOOT DATE',
    createScriptLocationError: 'There was an error adding the new Script Location',
  },
}

/** Texts that only one screen uses, by screen. Most of their keys begin with `screens.`. */
export const screenTexts = {
  screens,
  sceneViewScreen: {
    title: 'Scene {{number}}',
    details: {
      title: 'Details',
      omitted: 'Omitted',
      placeholder: 'Add your {{entity}} department notes...',
    },
    principals: {
      title: 'Principals',
    },
    background: {
      title: 'Background',
    },
    gallery: {
      title: 'Gallery',
      untagged: 'Additional Scene Pictures',
    },
    sets: {
      title: 'Sets',
      untagged: 'Photos not Tagged to a Set',
    },
    props: {
      title: 'Scene Props',
      addExistingLabel: 'ADD EXISTING PROPS TO {{sceneNumber}}',
      addExistingError: 'There was an error adding the prop(s) to the scene.',
    },
    addPrincipalCharacterSceneForm: {
      header: 'ADD CHARACTERS TO SCENE {{sceneNumber}}',
      addExistingButtonText: 'Add Existing Characters to Scene',
    },
  },
  sceneIndex: {
    filter: 'Filter by',
    sort: 'Sort by',
    all: 'All scenes',
    todayEmpty: 'You have no scenes today.',
    tomorrowEmpty: 'You have no scenes tomorrow.',
    yesterdayEmpty: 'You had no scenes yesterday.',
    todayTitle: 'Shooting today',
    tomorrowTitle: 'Shooting tomorrow',
    yesterdayTitle: 'Shot yesterday',
    sceneTitle: 'Scene number',
    shootTitle: 'Shoot day',
    scriptDayTitle: 'Script Day',
    noResults: 'No results found.',
  },
  markup: {
    title: 'Draw on the photo',
    undo: 'Undo',
    done: 'Done',
    pens: { red: 'Red', yellow: 'Yellow', blue: 'Blue', white: 'White', black: 'Black' },
  },
  barcode: {
    scan: 'Scan barcode',
    back: '< Back',
    clear: 'Clear',
    use: 'Use Code',
  },
  camera: {
    unauthorizedCamera: {
      message:
        'The application is not authorized to use the camera.\n\n' +
        `Please grant the camera and photos permissions for the ${product} application in Settings.`,
      action: 'Request permission',
    },
    unauthorizedCameraBlocked: {
      action: 'Go to Settings',
    },
    missing: 'The camera can’t be used. Another application may have it, or this device has none.',
    takeAgain: 'The photo could not be taken. Please try again.',
    takePhoto: 'Take photo',
    switchCamera: 'Switch camera',
    flash: {
      off: 'Flash off',
      auto: 'Flash automatic',
      on: 'Flash on',
    },
    photos: 'Photos',
    choosePhotos: 'Choose photos',
    allPhotos: 'All Photos',
    toCome: 'Adding photos: {{count}} left',
    missingPhotos: 'Photos not added before the page was closed: {{count}}. Please choose them again.',
    noPhotos: {
      title: 'Some Files Were Not Added',
      message:
        'These can’t be read or shown as photos: {{names}}. Save them on this device as JPEG, then choose them again.',
    },
    pickDepartment: 'Pick department',
    addError: {
      title: 'Error Adding Pictures',
      message:
        'There was an error copying the pictures to the app.  Please try again.  ' +
        'If the problem persists try restarting the app or your device.',
    },
    damaged: {
      title: 'Damaged Photos',
      message: 'Photos that can’t be added, since their files are damaged: {{count}}. Delete them from the camera?',
    },
  },
  search: {
    queryPlaceholder: {
      all: 'Search anything...',
      scene: 'Search Scenes',
      character: 'Search Characters',
      actor: 'Search Actors',
      inventory: 'Search Inventory',
      change: 'Search Changes',
      makeup: 'Search Makeup Looks',
      hair: 'Search Hair Looks',
      set: 'Search Sets',
      noResults: 'No results found.',
    },
    tagsQueryPlaceholder: {
      CM: 'Add Costume tag...',
      HA: 'Add Hair tag...',
      MU: 'Add Makeup tag...',
      PR: 'Add Props tag...',
      SET: 'Add Set tag...',
    },
    categoryHeader: 'Search by category',
    categories: {
      scene: 'Scenes',
      character: 'Characters',
      actor: 'Actors',
      inventory: 'Inventory',
      change: 'Changes',
      makeup: 'Makeup Looks',
      hair: 'Hair Looks',
      set: 'Sets',
      fitting_research: 'Research',
      establishing: 'Establishing',
    },
    recentSearch: 'Recently Searched',
    recentyEntity: 'Recently Viewed',
  },
  actorView: {
    phone: 'Phone',
    email: 'Email',
    contactInfo: 'Contact Info',
    costumeFitting: 'Costume Fitting',
    costumePlaceholder: 'Enter costume notes',
    hairPlaceholder: 'Enter hair notes',
    makeupPlaceholder: 'Enter makeup notes',
    propPlaceholder: 'Enter prop notes',
  },
  otherTab: {
    title: 'Open in another tab',
    message: `${product} can be open in one tab at a time. Close the other one to go on here.`,
  },
  bottomTabs: {
    home: 'Home',
    scenes: 'Scenes',
    sync: 'Sync',
    help: 'Help',
    episodes: 'Episodes',
    search: 'Search',
  },
  setNotes: {
    placeholder: 'Add your episode-specific notes...',
  },
  noEpisodics: {
    lineOne: 'Oops!',
    notRead: "Your shows couldn't be read. Please try again.",
    lineTwo: "It looks like you don't have permission to any shows yet.",
    lineThree: 'To set up a show, go to',
    lineFour: contact.productSite,
    lineFive: 'OR, if you think you are seeing this message in error, reach out to your production administrator.',
  },
  /** The texts of empty lists. */
  placeholder: {
    principals: 'This scene has no principal characters',
    sceneProps: 'This scene has no scene props',
    changeItems: 'This change has no items',
    characterItems: 'This character closet has no items',
    characterProps: 'This character closet has no props',
    sceneCharacterProps: 'This character has no props in this scene',
    backgrounds: 'This scene has no background characters',
    changeScenes: 'This change is not assigned to any scenes',
    characterScenes: 'This character is not assigned to any scenes',
    lookScenes: 'This look is not assigned to any scenes',
    charEpisodeChanges: 'There are no changes for this episode',
    charEpisodeLooks: 'There are no looks for this episode',
    charEpisodeNotSelected:
      'The Character has not been added to the selected episode(s). \n' +
      'Please add the Character to the episode to proceed.',
  },
}
