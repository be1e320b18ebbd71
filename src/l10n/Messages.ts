// Written by scripts/l10n.ts from messages/en.json; do not edit.
export interface Messages {
  /** AI Sheet */
  readonly aISheet: string
  /** About Credits */
  readonly aboutCredits: string
  /** About Diamond */
  readonly aboutDiamond: string
  /** about 2 minutes... */
  readonly aboutMinutes: string
  /** Accept */
  readonly accept: string
  /** Accepted at */
  readonly acceptedAt: string
  /** Accessible resources */
  readonly accessibleResources: string
  /** Account */
  readonly account: string
  /** Account deletion cannot be undone and will also remove data from all Kelmora products (Zorvi, Dunu, Rilk, Pamo, etc.). */
  readonly accountDeletionCannotBeUndoneAndWillAlsoRemoveDataFromAllKelmoraProductsZorviDunuRilkPamoEtc: string
  /** Account deletion successful */
  readonly accountDeletionSuccessful: string
  /** Account not created yet */
  readonly accountNotCreatedYet: string
  /** Account signout successful */
  readonly accountSignoutSuccessful: string
  /** Active Account */
  readonly activeAccount: string
  /** Activities */
  readonly activities: string
  /** Add */
  readonly add: string
  /** Add Comment */
  readonly addComment: string
  /** Add Description */
  readonly addDescription: string
  /** Add Files */
  readonly addFiles: string
  /** Add Friends */
  readonly addFriends: string
  /** Add People */
  readonly addPeople: string
  /** Add People To Chat */
  readonly addPeopleToChat: string
  /** Add Photos */
  readonly addPhotos: string
  /** Add to Chat */
  readonly addToChat: string
  /** Add to Favorites */
  readonly addToFavorites: string
  /** Add Topic You're Into */
  readonly addTopicYoureInto: string
  /** Add user email and "enter" to invite */
  readonly addUserEmailAndEnterToInvite: string
  /** Add via QR code */
  readonly addViaQrCode: string
  /** Added to group successfully */
  readonly addedToGroupSuccessfully: string
  /** Advanced Edit */
  readonly advancedEdit: string
  /** After enabling, you can:  1.Quickly find contacts who are already using the app  2.Invite friends and create group chats with one tap */
  readonly afterEnablingYouCan1quicklyFindContactsWhoAreAlreadyUsingTheApp2inviteFriendsAndCreateGroupChatsWithOneTap: string
  /** ago */
  readonly ago: string
  /** Agree and Log In */
  readonly agreeAndLogIn: string
  /** AI Characters */
  readonly aiCharacters: string
  /** AI Design */
  readonly aiDesign: string
  /** AI Game Center */
  readonly aiGameCenter: string
  /** AI Lab */
  readonly aiLab: string
  /** AI PPT Creation */
  readonly aiPptCreation: string
  /** AI Sheet Requests */
  readonly aiSheetRequests: string
  /** AI Slides */
  readonly aiSlides: string
  /** AI Slides Pages */
  readonly aiSlidesPages: string
  /** AI Video Seconds */
  readonly aiVideoSeconds: string
  /** AI-Generated Images */
  readonly aigeneratedImages: string
  /** Al Agent for Collaborative Workspace */
  readonly alAgentForCollaborativeWorkspace: string
  /** Album */
  readonly album: string
  /** All */
  readonly all: string
  /** All Members */
  readonly allMembers: string
  /** All styles */
  readonly allStyles: string
  /** All themes */
  readonly allThemes: string
  /** All Topics */
  readonly allTopics: string
  /** Allow SMS code to verify identity */
  readonly allowSmsCodeToVerifyIdentity: string
  /** Allow use of my avatar in game groups */
  readonly allowUseOfMyAvatarInGameGroups: string
  /** Always flash */
  readonly alwaysFlash: string
  /** Answer Call */
  readonly answerCall: string
  /** Any specific topics or keywords you want to follow more closely? */
  readonly anySpecificTopicsOrKeywordsYouWantToFollowMoreClosely: string
  /** App Interaction Style */
  readonly appInteractionStyle: string
  /** App Update */
  readonly appUpdate: string
  /** Appear */
  readonly appear: string
  /** Appear in the Game */
  readonly appearInTheGame: string
  /** Aquarius */
  readonly aquarius: string
  /** Archived */
  readonly archived: string
  /** Are you interested in this article? */
  readonly areYouInterestedInThisArticle: string
  /** Are you sure you want to delete your account? */
  readonly areYouSureYouWantToDeleteYourAccount: string
  /** Are you sure you want to sign out your account? */
  readonly areYouSureYouWantToSignOutYourAccount: string
  /** Aries */
  readonly aries: string
  /** Arts */
  readonly arts: string
  /** Ask Zorvi */
  readonly askZorvi: string
  /** Ask Zorvi to edit slides */
  readonly askZorviToEditSlides: string
  /** Assign a task to begin */
  readonly assignATaskToBegin: string
  /** At least six characters long, with letters, numbers & symbols */
  readonly atLeastSixCharactersLongWithLettersNumbersSymbols: string
  /** At present, there is no consensus on the tasks to be done. Feel free to discuss further and ask questions if you have any! */
  readonly atPresentThereIsNoConsensusOnTheTasksToBeDoneFeelFreeToDiscussFurtherAndAskQuestionsIfYouHaveAny: string
  /** Audio */
  readonly audio: string
  /** Authentic Type */
  readonly authenticType: string
  /** Auto */
  readonly auto: string
  /** Available on desktop */
  readonly availableOnDesktop: string
  /** Available on paid plans */
  readonly availableOnPaidPlans: string
  /** Available only on desktop */
  readonly availableOnlyOnDesktop: string
  /** Available only on PC */
  readonly availableOnlyOnPC: string
  /** Avatar */
  readonly avatar: string
  /** Babe */
  readonly babe: string
  /** Back */
  readonly back: string
  /** Be the first to react */
  readonly beTheFirstToReact: string
  /** Beauty Style */
  readonly beautyStyle: string
  /** Before you delete your account */
  readonly beforeYouDeleteYourAccount: string
  /** Begin */
  readonly begin: string
  /** Begin Again */
  readonly beginAgain: string
  /** Benefits unlocked! Enjoy your experience! */
  readonly benefitsUnlockedEnjoyYourExperience: string
  /** Best value for frequent use */
  readonly bestValueForFrequentUse: string
  /** Better on PC */
  readonly betterOnPC: string
  /** BGM Mute */
  readonly bgmMute: string
  /** Billing isn’t available on this device */
  readonly billingIsntAvailableOnThisDevice: string
  /** Bind */
  readonly bind: string
  /** Bind Mobile Number */
  readonly bindMobileNumber: string
  /** Bind Phone Number */
  readonly bindPhoneNumber: string
  /** Birthday */
  readonly birthday: string
  /** Bookmark removed */
  readonly bookmarkRemoved: string
  /** Bookmarked */
  readonly bookmarked: string
  /** Brush */
  readonly brush: string
  /** Business */
  readonly business: string
  /** Buy Credits */
  readonly buyCredits: string
  /** By signing in, you are agreeing to the {1} and {2}. */
  readonly bySigningInYouAreAgreeingToTheTermsOfServiceAndPrivacyPolicy: (a1: string | number, a2: string | number) => string
  /** Call declined */
  readonly callDeclined: string
  /** Camera */
  readonly camera: string
  /** Cancel */
  readonly cancel: string
  /** Cancel Deletion */
  readonly cancelDeletion: string
  /** Cancer */
  readonly cancer: string
  /** Candy Heartbeat */
  readonly candyHeartbeat: string
  /** Canvas */
  readonly canvas: string
  /** Capricorn */
  readonly capricorn: string
  /** Chapter */
  readonly chapter: string
  /** Characters */
  readonly characters: string
  /** Chat */
  readonly chat: string
  /** Chat now */
  readonly chatNow: string
  /** Chat Settings */
  readonly chatSettings: string
  /** Chats */
  readonly chats: string
  /** Check It Out */
  readonly checkItOut: string
  /** Choose Image */
  readonly chooseImage: string
  /** Choose the topic tags you’re interested in */
  readonly chooseTheTopicTagsYoureInterestedIn: string
  /** Claim */
  readonly claim: string
  /** Claimed */
  readonly claimed: string
  /** Classic Mode */
  readonly classicMode: string
  /** Classic Zorvi layout with Tazuri, Zorvi, and Explore from left to right. Swipe to switch. */
  readonly classicZorviLayoutWithTazuriZorviAndExploreFromLeftToRightSwipeToSwitch: string
  /** Clear */
  readonly clear: string
  /** Click the icon below to select. */
  readonly clickTheIconBelowToSelect: string
  /** Click the icon below to select your zodiac sign */
  readonly clickTheIconBelowToSelectYourZodiacSign: string
  /** Click to open */
  readonly clickToOpen: string
  /** Click to record the text above */
  readonly clickToRecordTheTextAbove: string
  /** Close */
  readonly close: string
  /** Code */
  readonly code: string
  /** Collect */
  readonly collect: string
  /** Coming soon */
  readonly comingSoon: string
  /** Coming soon on mobile */
  readonly comingSoonOnMobile: string
  /** Comment */
  readonly comment: string
  /** Commenter */
  readonly commenter: string
  /** Comments & Tasks */
  readonly commentsTasks: string
  /** Confirm */
  readonly confirm: string
  /** Confirm Delete */
  readonly confirmDelete: string
  /** Confirm draft deletion? */
  readonly confirmDraftDeletion: string
  /** Confirm Password */
  readonly confirmPassword: string
  /** Confirm password cannot be empty */
  readonly confirmPasswordCannotBeEmpty: string
  /** Confirm sign out? */
  readonly confirmSignOut: string
  /** Confirm to stop following this person? */
  readonly confirmToStopFollowingThisPerson: string
  /** Congratulations! As an active Zorvi user, you now have early access to our community, and we've rewarded your account with {1} bonus credits. */
  readonly congratulationsAsAnActiveZorviUserYouNowHaveEarlyAccessToOurCommunityAndWeveRewardedYourAccountWithXxBonusCredits: (a1: string | number) => string
  /** Congratulations! You’ve successfully unlocked creation permissions. {1}Zorvi credits have been credited to your account. */
  readonly congratulationsYouveSuccessfullyUnlockedCreationPermissionsXxzorviCreditsHaveBeenCreditedToYourAccount: (a1: string | number) => string
  /** Congratulations! You’ve unlocked a {1}day Plus membership trial, and {1} credits have been credited to your account. */
  readonly congratulationsYouveUnlockedAXxdayPlusMembershipTrialAndXxCreditsHaveBeenCreditedToYourAccount: (a1: string | number) => string
  /** Connect */
  readonly connect: string
  /** Connect and have fun with friends on Zorvi */
  readonly connectAndHaveFunWithFriendsOnZorvi: string
  /** Connect the AI headset and chat with Zorvi at any time */
  readonly connectTheAiHeadsetAndChatWithZorviAtAnyTime: string
  /** Connect to Zorvi Nurket and chat anytime */
  readonly connectToZorviNurketAndChatAnytime: string
  /** Connect with friends to start a group chat */
  readonly connectWithFriendsToStartAGroupChat: string
  /** Connected */
  readonly connected: string
  /** Connection failed */
  readonly connectionFailed: string
  /** Contact */
  readonly contact: string
  /** Contacts access denied. Please enable the permission in Settings. */
  readonly contactsAccessDeniedPleaseEnableThePermissionInSettings: string
  /** Content copied—go ahead and paste it on your favorite platform. */
  readonly contentCopiedgoAheadAndPasteItOnYourFavoritePlatform: string
  /** Content Failed To Load */
  readonly contentFailedToLoad: string
  /** Content generated by AI */
  readonly contentGeneratedByAI: string
  /** Content Mode */
  readonly contentMode: string
  /** Content Preferences */
  readonly contentPreferences: string
  /** Continue Alone */
  readonly continueAlone: string
  /** Continue asking questions */
  readonly continueAskingQuestions: string
  /** Continue on desktop */
  readonly continueOnDesktop: string
  /** Continue on PC */
  readonly continueOnPC: string
  /** Continue This Video */
  readonly continueThisVideo: string
  /** Continue with Apple */
  readonly continueWithApple: string
  /** Continue with Email */
  readonly continueWithEmail: string
  /** Continue with Google */
  readonly continueWithGoogle: string
  /** Continue with other ways */
  readonly continueWithOtherWays: string
  /** Continue with partial access */
  readonly continueWithPartialAccess: string
  /** Continue */
  readonly continueWord: string
  /** Cool Rides */
  readonly coolRides: string
  /** Cool Young Man at the Louvre */
  readonly coolYoungManAtTheLouvre: string
  /** Copied */
  readonly copied: string
  /** Copy */
  readonly copy: string
  /** Copy Invitation Code Link */
  readonly copyInvitationCodeLink: string
  /** Copy Link */
  readonly copyLink: string
  /** Copy link, open on PC */
  readonly copyLinkOpenOnPc: string
  /** Copy your friend’s invitation code */
  readonly copyYourFriendsInvitationCode: string
  /** cost */
  readonly cost: string
  /** Cover */
  readonly cover: string
  /** Create */
  readonly create: string
  /** Upload your photo to appear in the game. */
  readonly createACharacterToAppearInTheGame: string
  /** Create a new task to get started */
  readonly createANewTaskToGetStarted: string
  /** Create an account to sign up for Dunu */
  readonly createAnAccountToSignUpForDunu: string
  /** Create an account to sign up for Zorvi */
  readonly createAnAccountToSignUpForZorvi: string
  /** Create Character */
  readonly createCharacter: string
  /** Create from This Segment */
  readonly createFromThisSegment: string
  /** create group */
  readonly createGroup: string
  /** Create Group Chat */
  readonly createGroupChat: string
  /** Create Now */
  readonly createNow: string
  /** Created by */
  readonly createdBy: string
  /** Created successfully */
  readonly createdSuccessfully: string
  /** Creation Information */
  readonly creationInformation: string
  /** Creation successful */
  readonly creationSuccessful: string
  /** Creative Vibes */
  readonly creativeVibes: string
  /** Creativity & Arts */
  readonly creativityArts: string
  /** Credit Balance */
  readonly creditBalance: string
  /** Credit Top-Up */
  readonly creditTopup: string
  /** Credits */
  readonly credits: string
  /** Curated inspiration for creators */
  readonly curatedInspirationForCreators: string
  /** Curated inspiration for faster creation */
  readonly curatedInspirationForFasterCreation: string
  /** Currently in a call */
  readonly currentlyInACall: string
  /** Custom */
  readonly custom: string
  /** Customize the game's story video with your own images and maintain full creative control. */
  readonly customizeTheGamesStoryVideoWithYourOwnImagesAndMaintainFullCreativeControl: string
  /** Customize your personal news feed and quickly access the most relevant information. */
  readonly customizeYourPersonalNewsFeedAndQuicklyAccessTheMostRelevantInformation: string
  /** Customized */
  readonly customized: string
  /** Daily Free Points */
  readonly dailyFreePoints: string
  /** Date of Birth */
  readonly dateOfBirth: string
  /** 7 days free */
  readonly daysFree: string
  /** Decadent Type */
  readonly decadentType: string
  /** Deep Research */
  readonly deepResearch: string
  /** Deep research */
  readonly deepresearch: string
  /** Delete */
  readonly delete: string
  /** Delete Account */
  readonly deleteAccount: string
  /** Delete Chat */
  readonly deleteChat: string
  /** Delete this item? */
  readonly deleteThisItem: string
  /** Depth Contemplation */
  readonly depthContemplation: string
  /** Design */
  readonly design: string
  /** Disabled */
  readonly disabled: string
  /** Discount */
  readonly discount: string
  /** Discover */
  readonly discover: string
  /** Discoverable */
  readonly discoverable: string
  /** Discovery */
  readonly discovery: string
  /** Do you want to end the current game? */
  readonly doYouWantToEndTheCurrentGame: string
  /** Do you want to execute these tasks? */
  readonly doYouWantToExecuteTheseTasks: string
  /**  doesn’t seem to be a Zorvi user. Enter their email to send an invite. */
  readonly doesntSeemToBeAnZorviUserEnterTheirEmailToSendAnInvite: string
  /** Dominant CEO Type */
  readonly dominantceoType: string
  /** Done */
  readonly done: string
  /** Don’t have an account? */
  readonly dontHaveAnAccount: string
  /** Don’t miss the Tazuri everyone’s going crazy for! */
  readonly dontMissTheTazurinEveryonesGoingCrazyFor: string
  /** Download */
  readonly download: string
  /** Download and Register */
  readonly downloadAndRegister: string
  /** Download Zorvi */
  readonly downloadZorvi: string
  /** Downloading */
  readonly downloading: string
  /** Downloading the PDF titled {1}… */
  readonly downloadingThePdfTitledTitle: (a1: string | number) => string
  /** Downloading the PPT titled {1}… */
  readonly downloadingThePptTitledTitle: (a1: string | number) => string
  /** Draft */
  readonly draft: string
  /** Due to insufficient credits, your video cannot be generated at the moment. */
  readonly dueToInsufficientCreditsYourVideoCannotBeGeneratedAtTheMoment: string
  /** Duration */
  readonly duration: string
  /** 1. Each new task consumes one diamond. */
  readonly eachNewTaskConsumesOneDiamond: string
  /** 3. Each user receives 30 diamonds per month. */
  readonly eachUserReceivesDiamondsPerMonth: string
  /** Earn More Credits */
  readonly earnMoreCredits: string
  /** Earned */
  readonly earned: string
  /** Edit */
  readonly edit: string
  /** Edit Alias */
  readonly editAlias: string
  /** Edit Avatar */
  readonly editAvatar: string
  /** Edit group name */
  readonly editGroupName: string
  /** Edit Hash Tag */
  readonly editHashTag: string
  /** Edit Image */
  readonly editImage: string
  /** Edit Name */
  readonly editName: string
  /** Edit This Video */
  readonly editThisVideo: string
  /** Editing your alias only changes your name displayed in this group. It is visible to all group members. */
  readonly editingYourAliasOnlyChangesYourNameDisplayedInThisGroupItIsVisibleToAllGroupMembers: string
  /** Editor */
  readonly editor: string
  /** Effects */
  readonly effects: string
  /** Email */
  readonly email: string
  /** Email cannot be empty */
  readonly emailCannotBeEmpty: string
  /** Email format incorrect */
  readonly emailFormatIncorrect: string
  /** {sampleEmail} */
  readonly emaildomaincom: string
  /** Emotional-Support Type */
  readonly emotionalsupportType: string
  /** Enable Contacts Access */
  readonly enableContactsAccess: string
  /** Enabled */
  readonly enabled: string
  /** End */
  readonly end: string
  /** Ended */
  readonly ended: string
  /** ENFJ */
  readonly enfj: string
  /** ENFP */
  readonly enfp: string
  /** Enhance productivity and creativity through extended access */
  readonly enhanceProductivityAndCreativityThroughExtendedAccess: string
  /** Enter Confirm Password */
  readonly enterConfirmPassword: string
  /** Enter Game */
  readonly enterGame: string
  /** Enter group name */
  readonly enterGroupName: string
  /** Enter group name or share code */
  readonly enterGroupnameOrSharecode: string
  /** Enter invite code */
  readonly enterInviteCode: string
  /** Enter keywords to customize your personal news */
  readonly enterKeywordsToCustomizeYourPersonalNews: string
  /** Enter Now */
  readonly enterNow: string
  /** Enter Password */
  readonly enterPassword: string
  /** Enter text to generate */
  readonly enterTextToGenerate: string
  /** Enter the correct password to disable Teen Mode. */
  readonly enterTheCorrectPasswordToDisableTeenMode: string
  /** Enter the full 6-digit invitation code */
  readonly enterTheFull6digitInvitationCode: string
  /** Enter the prompts */
  readonly enterThePrompts: string
  /** Enter verification code */
  readonly enterVerificationCode: string
  /** Enter your nickname */
  readonly enterYourNickname: string
  /** Enter your research topic */
  readonly enterYourResearchTopic: string
  /** Entertainment */
  readonly entertainment: string
  /** Entertainment & Otaku Culture */
  readonly entertainmentOtakuCulture: string
  /** ENTJ */
  readonly entj: string
  /** ENTP */
  readonly entp: string
  /** ESFJ */
  readonly esfj: string
  /** ESFP */
  readonly esfp: string
  /** Estimated Cost */
  readonly estimatedCost: string
  /** Estimated Required */
  readonly estimatedRequired: string
  /** ESTJ */
  readonly estj: string
  /** ESTP */
  readonly estp: string
  /** Everyday AI for everyone */
  readonly everydayAiForEveryone: string
  /** Expand All */
  readonly expandAll: string
  /** Expiration date */
  readonly expirationDate: string
  /** Expired */
  readonly expired: string
  /** Exploration & Travel */
  readonly explorationTravel: string
  /** Explore */
  readonly explore: string
  /** Export */
  readonly export: string
  /** External */
  readonly external: string
  /** Face authentication failed. */
  readonly faceAuthenticationFailed: string
  /** Failed to get verification code. Please try again. */
  readonly failedToGetVerificationCodePleaseTryAgain: string
  /** Failed to join group */
  readonly failedToJoinGroup: string
  /** Failed to upload filter image */
  readonly failedToUploadFilterImage: string
  /** Fans */
  readonly fans: string
  /** Fashion Style */
  readonly fashionStyle: string
  /** Favorite */
  readonly favorite: string
  /** Favorites */
  readonly favorites: string
  /** Female */
  readonly female: string
  /** File */
  readonly file: string
  /** Filter */
  readonly filter: string
  /** Filter generation failed */
  readonly filterGenerationFailed: string
  /** Filter is generating... */
  readonly filterIsGenerating: string
  /** Filter is ready */
  readonly filterIsReady: string
  /** Filters */
  readonly filters: string
  /** Filters generated after activation have no watermark */
  readonly filtersGeneratedAfterActivationHaveNoWatermark: string
  /** Final cost may vary based on actual usage. */
  readonly finalCostMayVaryBasedOnActualUsage: string
  /** Final credits will be based on actual consumption. */
  readonly finalCreditsWillBeBasedOnActualConsumption: string
  /** Finish */
  readonly finish: string
  /** first month limited offer */
  readonly firstMonthLimitedOffer: string
  /** first year limited offer */
  readonly firstYearLimitedOffer: string
  /** First-Month Offer */
  readonly firstmonthOffer: string
  /** First-Year Offer */
  readonly firstyearOffer: string
  /** Flash mode */
  readonly flashMode: string
  /** Flash on capture */
  readonly flashOnCapture: string
  /** Floating Window Not Enabled */
  readonly floatingWindowNotEnabled: string
  /** Focus Mode */
  readonly focusMode: string
  /** Follow */
  readonly follow: string
  /** Follow up to */
  readonly followUpTo: string
  /** Followers */
  readonly followers: string
  /** Following */
  readonly following: string
  /** for {1} seconds */
  readonly forDurSeconds: (a1: string | number) => string
  /** For the best experience, please use a desktop. */
  readonly forTheBestExperiencePleaseUseADesktop: string
  /** For the best experience, use a desktop to access full features. */
  readonly forTheBestExperienceUseADesktopToAccessFullFeatures: string
  /** For the full experience, please use the PC version. */
  readonly forTheFullExperiencePleaseUseThePcVersion: string
  /** For You */
  readonly forYou: string
  /** Forgot Password */
  readonly forgotPassword: string
  /** Forward */
  readonly forward: string
  /** found this funny */
  readonly foundThisFunny: string
  /** Free Chance */
  readonly freeChance: string
  /** Free Change */
  readonly freeChange: string
  /** Free Unlimited Nano Banana Pro */
  readonly freeUnlimitedNanoBananaPro: string
  /** What’s Trending */
  readonly freshTopics: string
  /** Friend added */
  readonly friendAdded: string
  /** Friend sent you rewards */
  readonly friendSentYouRewards: string
  /** From idea to presentation */
  readonly fromIdeaToPresentation: string
  /** Front */
  readonly front: string
  /** Full Image */
  readonly fullImage: string
  /** Full Resolution */
  readonly fullResolution: string
  /** Full Screen */
  readonly fullScreen: string
  /** Fun */
  readonly fun: string
  /** Galaxy Whisper */
  readonly galaxyWhisper: string
  /** Game */
  readonly game: string
  /** Game card shared to the group. Anyone can join anytime. */
  readonly gameCardSharedToTheGroupAnyoneCanJoinAnytime: string
  /** Game Error */
  readonly gameError: string
  /** Game image generated */
  readonly gameImageGenerated: string
  /** Game List */
  readonly gameList: string
  /** Game over. Returning to homepage in {1} seconds. */
  readonly gameOverReturningToHomepageInXSeconds: (a1: string | number) => string
  /** Game starting soon ... */
  readonly gameStartingSoon: string
  /** Game */
  readonly gameTazuri: string
  /** Game transition */
  readonly gameTransition: string
  /** Game video generated */
  readonly gameVideoGenerated: string
  /** Games */
  readonly games: string
  /** Games & Characters */
  readonly gamesCharacters: string
  /** Gemini */
  readonly gemini: string
  /** Gender */
  readonly gender: string
  /** General */
  readonly general: string
  /** Generate */
  readonly generate: string
  /** Generating... */
  readonly generating: string
  /** Generating scenes for the story */
  readonly generatingScenesForTheStory: string
  /** Gentle Type */
  readonly gentleType: string
  /** Get Credits */
  readonly getCredits: string
  /** Get more access with advanced intelligence and agents */
  readonly getMoreAccessWithAdvancedIntelligenceAndAgents: string
  /** Get Plus */
  readonly getPlus: string
  /** Get {1} Credits for each friend */
  readonly getXxxCreditsForEachFriend: (a1: string | number) => string
  /** Get Zorvi AI Plus */
  readonly getZorviAiPlus: string
  /** Get Zorvi AI Pro */
  readonly getZorviAiPro: string
  /** Give me a task to work on */
  readonly giveMeATaskToWorkOn: string
  /** Global Internet News */
  readonly globalInternetNews: string
  /** Global Mute */
  readonly globalMute: string
  /** Go */
  readonly go: string
  /** Go add something you like! */
  readonly goAddSomethingYouLike: string
  /** Go Now */
  readonly goNow: string
  /** Go Premium */
  readonly goPremium: string
  /** Go Premium */
  readonly goPremium2: string
  /** Go Premium for */
  readonly goPremiumFor: string
  /** GO */
  readonly goStart: string
  /** Go to Shop */
  readonly goToShop: string
  /** Go to system settings */
  readonly goToSystemSettings: string
  /** Got an invitation code? Drop it in for a surprise! */
  readonly gotAnInvitationCodeDropItInForASurprise: string
  /** Got It */
  readonly gotIt: string
  /** Got it! I’m working on the task. Please wait a moment. */
  readonly gotItImWorkingOnTheTaskPleaseWaitAMoment: string
  /** Group */
  readonly group: string
  /** Group Chat Invite */
  readonly groupChatInvite: string
  /** Group created successfully */
  readonly groupCreatedSuccessfully: string
  /** Group Files */
  readonly groupFiles: string
  /** Group Name */
  readonly groupName: string
  /** Group Name (Optional) */
  readonly groupNameOptional: string
  /** GroupChat */
  readonly groupchat: string
  /** Guardians are requested to actively select and set a password. */
  readonly guardiansAreRequestedToActivelySelectAndSetAPassword: string
  /** Harmful */
  readonly harmful: string
  /** Hash Tag */
  readonly hashTag: string
  /** HD */
  readonly hd: string
  /** Health & Wellness */
  readonly healthWellness: string
  /** Healthcare */
  readonly healthcare: string
  /** Hello! I’m Zorvi, your AI assistant. Just @me—try letting me help you search for information, generate images/videos, or create research reports or slides. Quoting my messages also lets you keep chatting with me. */
  readonly helloImZorviYourAiAssistantJustMetryLettingMeHelpYouSearchForInformationGenerateImagesvideosOrCreateResearchReportsOrSlidesQuotingMyMessagesAlsoLetsYouKeepChattingWithMe: string
  /** Help us improve */
  readonly helpUsImprove: string
  /** Hey {1}, join me on Zorvi! It’s like any chat, but smarter. Don’t miss out! This invite expires soon: {2} */
  readonly heyReceivernameJoinMeOnZorviItsLikeAnyChatButSmarterDontMissOutThisInviteExpiresSoonInviteurl: (a1: string | number, a2: string | number) => string
  /** Hi, welcome to Zorvi! I have prepared an official group for you to join. You can quickly get started with all of Zorvi’s features there~ Click to join Zorvi Official Group (English) */
  readonly hiWelcomeToZorviIHavePreparedAnOfficialGroupForYouToJoinYouCanQuicklyGetStartedWithAllOfZorvisFeaturesThereClickToJoinZorviOfficialGroupEnglish: string
  /** Hide */
  readonly hide: string
  /** Hold to record */
  readonly holdToRecord: string
  /** Hold to talk */
  readonly holdToTalk: string
  /** Homepage */
  readonly homepage: string
  /** Hot Boy */
  readonly hotBoy: string
  /** Hot Type */
  readonly hotType: string
  /** How often would you like to see similar stories? */
  readonly howOftenWouldYouLikeToSeeSimilarStories: string
  /** How would you like to generate? */
  readonly howWouldYouLikeToGenerate: string
  /** I assist with search, writing, and answers. */
  readonly iAssistWithSearchWritingAndAnswers: string
  /** If you answer the incoming call yourcurrent call will be ended. */
  readonly ifYouAnswerTheIncomingCallYourcurrentCallWillBeEnded: string
  /** If you want to continue using Kelmora products (Zorvi, Dunu, Rilk, Pamo, etc.), you can cancel the deletion. */
  readonly ifYouWantToContinueUsingKelmoraProductsZorviDunuRilkPamoEtcYouCanCancelTheDeletion: string
  /** If you want to continue using Zorvi, you can cancel the deletion. */
  readonly ifYouWantToContinueUsingZorviYouCanCancelTheDeletion: string
  /** I’m not interested in this */
  readonly imNotInterestedInThis: string
  /** I’m Zorvi */
  readonly imZorvi: string
  /** Image */
  readonly image: string
  /** Image Generate */
  readonly imageGenerate: string
  /** Image upload failed. It will work next time! */
  readonly imageUploadFailedItWillWorkNextTime: string
  /** In a voice call */
  readonly inAVoiceCall: string
  /** In progress */
  readonly inProgress: string
  /** In Teen Mode, user input and AI output will be subject to stricter filtering. */
  readonly inTeenModeUserInputAndAiOutputWillBeSubjectToStricterFiltering: string
  /** In The Game */
  readonly inTheGame: string
  /** Inaccurate */
  readonly inaccurate: string
  /** In-app purchases are currently unavailable. Please try again later. */
  readonly inappPurchasesAreCurrentlyUnavailablePleaseTryAgainLater: string
  /** Incorrect password */
  readonly incorrectPassword: string
  /** INFJ */
  readonly infj: string
  /** INFP */
  readonly infp: string
  /** Input alias */
  readonly inputAlias: string
  /** Input Name */
  readonly inputName: string
  /** Input your invitation code */
  readonly inputYourInvitationCode: string
  /** Inspiration */
  readonly inspiration: string
  /** Inspiration Space */
  readonly inspirationSpace: string
  /** Instant Drama */
  readonly instantDrama: string
  /** Insufficient credit for this service. Approximately 400 credits required. You can earn more credits through the following methods: */
  readonly insufficientCreditForThisServiceApproximatelyCreditsRequiredYouCanEarnMoreCreditsThroughTheFollowingMethods: string
  /** Insufficient Credits */
  readonly insufficientCredits: string
  /** Intelligent Generation */
  readonly intelligentGeneration: string
  /** Interactions */
  readonly interactions: string
  /** Interested */
  readonly interested: string
  /** Interesting tags can attract interesting friends */
  readonly interestingTagsCanAttractInterestingFriends: string
  /** Interface Language */
  readonly interfaceLanguage: string
  /** INTJ */
  readonly intj: string
  /** INTP */
  readonly intp: string
  /** Introduction */
  readonly introduction: string
  /** Invalid invitation code */
  readonly invalidInvitationCode: string
  /** Invalid referral code */
  readonly invalidReferralCode: string
  /** Invitation Code */
  readonly invitationCode: string
  /** Invitation history */
  readonly invitationHistory: string
  /** Invitation message sending failed */
  readonly invitationMessageSendingFailed: string
  /** Invitation successful! The person you invited, {1}, has unlocked creation permissions, and you’ve earned a {2}bonus credits reward. */
  readonly invitationSuccessfulThePersonYouInvitedXxxHasUnlockedCreationPermissionsAndYouveEarnedAXxbonusCreditsReward: (a1: string | number, a2: string | number) => string
  /** Invite */
  readonly invite: string
  /** Invite by username, email, or phone number */
  readonly inviteByUsernameEmailOrPhoneNumber: string
  /** Invite Friends */
  readonly inviteFriends: string
  /** Invite Friends and Get Paid */
  readonly inviteFriendsAndGetPaid: string
  /** Invite Friends To Play */
  readonly inviteFriendsToPlay: string
  /** Invite friends to unlock exclusive multiplayer storylines and unexpected outcomes. */
  readonly inviteFriendsToUnlockExclusiveMultiplayerStorylinesAndUnexpectedOutcomes: string
  /** Invite now */
  readonly inviteNow: string
  /** Invite others to collaborate */
  readonly inviteOthersToCollaborate: string
  /** Invite to Collaborate */
  readonly inviteToCollaborate: string
  /** Invite To Earn Credits */
  readonly inviteToEarnCredits: string
  /** Invite To Friends */
  readonly inviteToFriends: string
  /** Invite to get credits */
  readonly inviteToGetCredits: string
  /** Invite to Unlock */
  readonly inviteToUnlock: string
  /** Invite to Zorvi */
  readonly inviteToZorvi: string
  /** Invite xx people and get an extra {1} credits. */
  readonly inviteXxPeopleAndGetAnExtraXxxCredits: (a1: string | number) => string
  /** Invite {1} people: extra {1} Credits */
  readonly inviteXxxPeopleExtraXxxCredits: (a1: string | number) => string
  /** is editing */
  readonly isEditing: string
  /** is typing... */
  readonly isTyping: string
  /** ISFJ */
  readonly isfj: string
  /** ISFP */
  readonly isfp: string
  /** ISTJ */
  readonly istj: string
  /** ISTP */
  readonly istp: string
  /** It’s disrupting my experience */
  readonly itsDisruptingMyExperience: string
  /** It’s empty here */
  readonly itsEmptyHere: string
  /** It’s misleading */
  readonly itsMisleading: string
  /** It’s sunny today, and it’s suitable for going camping with friends. Would you like me to summarize a camping guide for you? */
  readonly itsSunnyTodayAndItsSuitableForGoingCampingWithFriendsWouldYouLikeMeToSummarizeACampingGuideForYou: string
  /** It’s upsetting me */
  readonly itsUpsettingMe: string
  /** Join */
  readonly join: string
  /** Join Now */
  readonly joinNow: string
  /** Join the official Zorvi group for more details! */
  readonly joinTheOfficialZorviGroupForMoreDetails: string
  /** Join Us */
  readonly joinUs: string
  /** joined the game */
  readonly joinedTheGame: string
  /** joined the group chat. */
  readonly joinedTheGroupChat: string
  /** Joining */
  readonly joining: string
  /** Jump in, join the fun! */
  readonly jumpInjoinTheFun: string
  /** Jump into group chats and explore AI together */
  readonly jumpIntoGroupChatsAndExploreAiTogether: string
  /** Keep Reading */
  readonly keepReading: string
  /** King’s Judgment */
  readonly kingsJudgment: string
  /** Know More */
  readonly knowMore: string
  /** English */
  readonly language: string
  /** Learn More */
  readonly learnMore: string
  /** Leave */
  readonly leave: string
  /** Leave game */
  readonly leaveGame: string
  /** Leave this game? */
  readonly leaveThisGame: string
  /** Leaving group chat "{1}" */
  readonly leavingGroupChatGroupname: (a1: string | number) => string
  /** Left */
  readonly left: string
  /** left the game */
  readonly leftTheGame: string
  /** Leo */
  readonly leo: string
  /** Let Zorvi help you create a better sharing format */
  readonly letZorviHelpYouCreateABetterSharingFormat: string
  /** Let Zorvi know you a bit better */
  readonly letZorviKnowYouABitBetter: string
  /** Let Zorvi Resolve */
  readonly letZorviResolve: string
  /** Let's Get Started */
  readonly letsGetStarted: string
  /** Level */
  readonly level: string
  /** Libra */
  readonly libra: string
  /** Lifestyle & Home */
  readonly lifestyleHome: string
  /** Lifetime Access */
  readonly lifetimeAccess: string
  /** liked your comment */
  readonly likedYourComment: string
  /** liked your post */
  readonly likedYourPost: string
  /** likes */
  readonly likes: string
  /** Limited Offer */
  readonly limitedOffer: string
  /** Link copied */
  readonly linkCopied: string
  /** Link copied. Open it on your PC. */
  readonly linkCopiedOpenItOnYourPC: string
  /** Link copied. Open it on your PC. */
  readonly linkCopiedOpenItOnYourPc: string
  /** List is empty */
  readonly listIsEmpty: string
  /** Listening... */
  readonly listening: string
  /** Live */
  readonly live: string
  /** Lively Type */
  readonly livelyType: string
  /** Load failed */
  readonly loadFailed: string
  /** Loading… */
  readonly loading: string
  /** Long press and quote my message to continue the conversation with me and modify the artifact. */
  readonly longPressAndQuoteMyMessageToContinueTheConversationWithMeAndModifyTheArtifact: string
  /** Long press and quote the artifact, then try sharing your ideas with me. */
  readonly longPressAndQuoteTheArtifactThenTrySharingYourIdeasWithMe: string
  /** Long press my avatar to @me. Ask anything you want to know! */
  readonly longPressMyAvatarToMeAskAnythingYouWantToKnow: string
  /** love */
  readonly love: string
  /** Make me a shareable image post */
  readonly makeMeAShareableImagePost: string
  /** Make me an HTML web page */
  readonly makeMeAnHtmlWebPage: string
  /** Male */
  readonly male: string
  /** Man in Clown Costume */
  readonly manInClownCostume: string
  /** Manage Members */
  readonly manageMembers: string
  /** Manual focus */
  readonly manualFocus: string
  /** Manually End the Task */
  readonly manuallyEndTheTask: string
  /** Mark as Read */
  readonly markAsRead: string
  /** Mark as Resolved */
  readonly markAsResolved: string
  /** Mark as Unread */
  readonly markAsUnread: string
  /** MBTI */
  readonly mbti: string
  /** Message */
  readonly message: string
  /** Message copied */
  readonly messageCopied: string
  /** Mobile support is coming soon */
  readonly mobileSupportIsComingSoon: string
  /** Money Moves */
  readonly moneyMoves: string
  /** month */
  readonly month: string
  /** More */
  readonly more: string
  /** More Group Members */
  readonly moreGroupMembers: string
  /** Multiple choices */
  readonly multipleChoices: string
  /** Mute Notifications */
  readonly muteNotifications: string
  /** Mutuals */
  readonly mutuals: string
  /** My Alias */
  readonly myAlias: string
  /** My Alias in Group */
  readonly myAliasInGroup: string
  /** My Avatar */
  readonly myAvatar: string
  /** My Contacts */
  readonly myContacts: string
  /** My Favorites */
  readonly myFavorites: string
  /** My Filters */
  readonly myFilters: string
  /** My Qr Code */
  readonly myQrCode: string
  /** My Role */
  readonly myRole: string
  /** My Topics */
  readonly myTopics: string
  /** My Voice */
  readonly myVoice: string
  /** My Wallet */
  readonly myWallet: string
  /** Mystery Zone */
  readonly mysteryZone: string
  /** Narrate */
  readonly narrate: string
  /** Nearby Visibility */
  readonly nearbyVisibility: string
  /** Nerd Paradise */
  readonly nerdParadise: string
  /** Network connection failed. Please try again. */
  readonly networkConnectionFailedPleaseTryAgain: string
  /** Network connection lost */
  readonly networkConnectionLost: string
  /** Network error */
  readonly networkError: string
  /** Network error, please restore your subscription */
  readonly networkErrorPleaseRestoreYourSubscription: string
  /** Network unavailable */
  readonly networkUnavailable: string
  /** New Chat */
  readonly newChat: string
  /** New Contact */
  readonly newContact: string
  /** *New daily credits are available to all users and reset every day; *Monthly subscription credits can be obtained via subscription and automatically reset monthly based on the subscription date; *Other credits can be obtained through tasks, purchases, etc., each with different expiration dates; *Credits may be adjusted due to proportional relationships such as tokens, but will not affect your available limit; *Credits are used in the order of expiration date priority; for other details, please refer to the terms. */
  readonly newDailyCreditsAreAvailableToAllUsersAndResetEveryDayMonthlySubscriptionCreditsCanBeObtainedViaSubscriptionAndAutomaticallyResetMonthlyBasedOnTheSubscriptionDateOtherCreditsCanBeObtainedThroughTasksPurchasesEtcEachWithDifferentExpirationDatesCreditsMayBeAdjustedDueToProportionalRelationshipsSuchAsTokensButWillNotAffectYourAvailableLimitCreditsAreUsedInTheOrderOfExpirationDatePriorityForOtherDetailsPleaseReferToTheTerms: string
  /** New filters delivered! Check it out! */
  readonly newFiltersDeliveredCheckItOut: string
  /** New Followers */
  readonly newFollowers: string
  /** New Game */
  readonly newGame: string
  /** New Password */
  readonly newPassword: string
  /** New Paths Await */
  readonly newPathsAwait: string
  /** New Project */
  readonly newProject: string
  /** New Task */
  readonly newTask: string
  /** New Title */
  readonly newTitle: string
  /** Newest message */
  readonly newestMessage: string
  /** News is being generated... */
  readonly newsIsBeingGenerated: string
  /** News is loading faster. Please refresh again later. */
  readonly newsIsLoadingFasterPleaseRefreshAgainLater: string
  /** Next */
  readonly next: string
  /** Night falls, and starlight bathes the quiet town in calm. A gentle breeze drifts through the air, rustling the leaves as if whispering stories of the past. */
  readonly nightFallsAndStarlightBathesTheQuietTownInCalmAGentleBreezeDriftsThroughTheAirRustlingTheLeavesAsIfWhisperingStoriesOfThePast: string
  /** No active subscription found for your account. */
  readonly noActiveSubscriptionFoundForYourAccount: string
  /** No attachment uploaded */
  readonly noAttachmentUploaded: string
  /** No comments */
  readonly noComments: string
  /** No context */
  readonly noContext: string
  /** No drafts yet */
  readonly noDraftsYet: string
  /** No fans */
  readonly noFans: string
  /** No favorites yet. Check out the popular templates! */
  readonly noFavoritesYetCheckOutThePopularTemplates: string
  /** No invitations */
  readonly noInvitations: string
  /** No matching templates found */
  readonly noMatchingTemplatesFound: string
  /** No more data */
  readonly noMoreData: string
  /** No More Files */
  readonly noMoreFiles: string
  /** No more message */
  readonly noMoreMessage: string
  /** No password yet? Tap "{1}" to set. */
  readonly noPasswordYetTapYyyToSet: (a1: string | number) => string
  /** No pending tasks found. All tasks have been completed! */
  readonly noPendingTasksFoundAllTasksHaveBeenCompleted: string
  /** No portfolio */
  readonly noPortfolio: string
  /** No Result... */
  readonly noResult: string
  /** No user found,Try a different keyword */
  readonly noUserFoundtryADifferentKeyword: string
  /** No worries, we’ll send you reset instructions. */
  readonly noWorriesWellSendYouResetInstructions: string
  /** noContentToSave */
  readonly nocontenttosave: string
  /** Non-binary */
  readonly nonbinary: string
  /** Not available for purchase */
  readonly notAvailableForPurchase: string
  /** Not bound */
  readonly notBound: string
  /** Not connected */
  readonly notConnected: string
  /** Not in the Zorvi group yet */
  readonly notInTheZorviGroupYet: string
  /** Not Interested */
  readonly notInterested: string
  /** Not Now */
  readonly notNow: string
  /** Not yet started */
  readonly notYetStarted: string
  /** Note: Purchased credits never expire and are non-refundable. */
  readonly notePurchasedCreditsNeverExpireAndAreNonrefundable: string
  /** Note: Your contacts will be encrypted and stored only on our servers, used solely for friend discovery and invitations, and will never be shared externally. You may also choose to deny access and enable it later in Settings. */
  readonly noteYourContactsWillBeEncryptedAndStoredOnlyOnOurServersUsedSolelyForFriendDiscoveryAndInvitationsAndWillNeverBeSharedExternallyYouMayAlsoChooseToDenyAccessAndEnableItLaterInSettings: string
  /** Notification */
  readonly notification: string
  /** Notification permission not enabled */
  readonly notificationPermissionNotEnabled: string
  /** Notifications */
  readonly notifications: string
  /** Notify user via email */
  readonly notifyUserViaEmail: string
  /** Obtained by inviting @new user nickname */
  readonly obtainedByInvitingNewUserNickname: string
  /** OK */
  readonly ok: string
  /** Okay,  I noticed you don’t have the required permissions. Please ask the owner or an editor to do it. */
  readonly okayINoticedYouDontHaveTheRequiredPermissionsPleaseAskTheOwnerOrAnEditorToDoIt: string
  /** Okay, I'll summarize the consensus tasks: */
  readonly okayIllSummarizeTheConsensusTasks: string
  /** Omni Mode */
  readonly omniMode: string
  /** Once deleted, group chat history will be cleared. */
  readonly onceDeletedGroupChatHistoryWillBeCleared: string
  /** Ongoing Games */
  readonly ongoingGames: string
  /** Only for disabling Teen Mode */
  readonly onlyForDisablingTeenMode: string
  /** Oops! The network just dropped, try again～ */
  readonly oopsTheNetworkJustDroppedTryAgain: string
  /** Oops! Zorvi zoned out for a sec. Wanna say that again～ */
  readonly oopsZorviZonedOutForASecWannaSayThatAgain: string
  /** Oops! {1} zoned out for a sec. Wanna say that again～ */
  readonly oopsZorvinameZonedOutForASecWannaSayThatAgain: (a1: string | number) => string
  /** Open in Browser */
  readonly openInBrowser: string
  /** Open on PC to access advanced features */
  readonly openOnPCToAccessAdvancedFeatures: string
  /** Open Settings */
  readonly openSettings: string
  /** Operation successful */
  readonly operationSuccessful: string
  /** Optional */
  readonly optional: string
  /** Or let me know if you have any questions. */
  readonly orLetMeKnowIfYouHaveAnyQuestions: string
  /** Original */
  readonly original: string
  /** Original Image */
  readonly originalImage: string
  /** Other group members will be notified after the group name is changed. */
  readonly otherGroupMembersWillBeNotifiedAfterTheGroupNameIsChanged: string
  /** Other group members won't be notified when you leave. */
  readonly otherGroupMembersWontBeNotifiedWhenYouLeave: string
  /** Other resources */
  readonly otherResources: string
  /** Out of date */
  readonly outOfDate: string
  /** Owner */
  readonly owner: string
  /** {1} pages total */
  readonly pagenumPagesTotal: (a1: string | number) => string
  /** Pages */
  readonly pages: string
  /** Password cannot be empty */
  readonly passwordCannotBeEmpty: string
  /** Password must be at least 6 characters long */
  readonly passwordMustBeAtLeastCharactersLong: string
  /** Paste the invitation code to claim points */
  readonly pasteTheInvitationCodeToClaimPoints: string
  /** Pay Now */
  readonly payNow: string
  /** Pending */
  readonly pending: string
  /** People */
  readonly people: string
  /** People-Pleaser Type */
  readonly peoplepleaserType: string
  /** Permanent */
  readonly permanent: string
  /** Permission to execute tasks in the background is not granted. */
  readonly permissionToExecuteTasksInTheBackgroundIsNotGranted: string
  /** Persona */
  readonly persona: string
  /** Personal Hub */
  readonly personalHub: string
  /** Personal Information */
  readonly personalInfo: string
  /** Personalize your Explore tabs by choosing the topics you want to follow. */
  readonly personalizeYourExploreTabsByChoosingTheTopicsYouWantToFollow: string
  /** Personalize your news here */
  readonly personalizeYourNewsHere: string
  /** Philosophy Vibes */
  readonly philosophyVibes: string
  /** Phone */
  readonly phone: string
  /** Phone Number */
  readonly phoneNumber: string
  /** Phone number cannot be empty */
  readonly phoneNumberCannotBeEmpty: string
  /** Phone number not verified. Verify now to enable group chat. */
  readonly phoneNumberNotVerifiedVerifyNowToEnableGroupChat: string
  /** Photo */
  readonly photo: string
  /** Photos */
  readonly photos: string
  /** Pick a character filter to kick off your Zorvi journey! */
  readonly pickACharacterFilterToKickOffYourZorviJourney: string
  /** Picky Type */
  readonly pickyType: string
  /** Picture */
  readonly picture: string
  /** Pin Chat */
  readonly pinChat: string
  /** Pisces */
  readonly pisces: string
  /** Play */
  readonly play: string
  /** Play in the Group */
  readonly playInTheGroup: string
  /** Play now */
  readonly playNow: string
  /** Play Slides */
  readonly playSlides: string
  /** Players */
  readonly players: string
  /** Playground */
  readonly playground: string
  /** Please check that the Google Play account on this device matches the account you are using in the app, then try again. */
  readonly pleaseCheckThatTheGooglePlayAccountOnThisDeviceMatchesTheAccountYouAreUsingInTheAppThenTryAgain: string
  /** Please check your network connection and try again. */
  readonly pleaseCheckYourNetworkConnectionAndTryAgain: string
  /** Please enter a valid invitation code */
  readonly pleaseEnterAValidInvitationCode: string
  /** Please enter your friend's invitation code to claim your reward */
  readonly pleaseEnterYourFriendsInvitationCodeToClaimYourReward: string
  /** Please introduce yourself */
  readonly pleaseIntroduceYourself: string
  /** Please select a slide to edit */
  readonly pleaseSelectASlideToEdit: string
  /** Please select a zodiac sign */
  readonly pleaseSelectAZodiacSign: string
  /** Please select gender */
  readonly pleaseSelectGender: string
  /** Please select MBTI */
  readonly pleaseSelectMbti: string
  /** Please set a password to enable Teen Mode. */
  readonly pleaseSetAPasswordToEnableTeenMode: string
  /** Please switch to a browser or try another device to upgrade */
  readonly pleaseSwitchToABrowserOrTryAnotherDeviceToUpgrade: string
  /** Please take a portrait photo facing the camera. */
  readonly pleaseTakeAPortraitPhotoFacingTheCamera: string
  /** Please update to the latest version for new features and improvements. */
  readonly pleaseUpdateToTheLatestVersionForNewFeaturesAndImprovements: string
  /** Please upload images consistent with the example subject. */
  readonly pleaseUploadImagesConsistentWithTheExampleSubject: string
  /** Please visit {site} on your PC to experience more features ~ Copy address */
  readonly pleaseVisitVididuridiOnYourPcToExperienceMoreFeaturesCopyAddress: string
  /** Please wait for Zorvi to complete the task. */
  readonly pleaseWaitForZorviToCompleteTheTask: string
  /** Please wait until the download is completed */
  readonly pleaseWaitUntilTheDownloadIsCompleted: string
  /** Plots */
  readonly plots: string
  /** Plots & Characters */
  readonly plotsCharacters: string
  /** Plus */
  readonly plus: string
  /** Points have been credited */
  readonly pointsHaveBeenCredited: string
  /** Pop Buzz */
  readonly popBuzz: string
  /** Popular Customization */
  readonly popularCustomization: string
  /** Portfolio */
  readonly portfolio: string
  /** Positive Type */
  readonly positiveType: string
  /** Precise AI-Powered Visual Editing */
  readonly preciseAIPoweredVisualEditing: string
  /** Precise AI-Powered Visual Editing */
  readonly preciseAipoweredVisualEditing: string
  /** Premium plans start at {1}  */
  readonly premiumPlansStartAtPrice: (a1: string | number) => string
  /** Presenter */
  readonly presenter: string
  /** Preview */
  readonly preview: string
  /** Preview not available for this file type */
  readonly previewNotAvailableForThisFileType: string
  /** Privacy Policy */
  readonly privacyPolicy: string
  /** Pro */
  readonly pro: string
  /** Pro Image AI. Try Now. */
  readonly proImageAiTryNow: string
  /** Professional presentations from ideas */
  readonly professionalPresentationsFromIdeas: string
  /** Profile */
  readonly profile: string
  /** Projects */
  readonly projects: string
  /** Prompt Word */
  readonly promptWord: string
  /** Provide additional feedback on this answer */
  readonly provideAdditionalFeedbackOnThisAnswer: string
  /** Purchase Credits */
  readonly purchaseCredits: string
  /** Purchased credits are vaild permanently */
  readonly purchasedCreditsAreVaildPermanently: string
  /** Purchased credits never expire */
  readonly purchasedCreditsNeverExpire: string
  /** Purely Fictional. For Entertainment Only. */
  readonly purelyFictionalForEntertainmentOnly: string
  /** Put this man in a clown costume */
  readonly putThisManInAClownCostume: string
  /** QR Code */
  readonly qrCode: string
  /** QR Code Not Recognized */
  readonly qrCodeNotRecognized: string
  /** Quantity */
  readonly quantity: string
  /** quarter */
  readonly quarter: string
  /** Quickly try various filter templates */
  readonly quicklyTryVariousFilterTemplates: string
  /** Quit Game */
  readonly quitGame: string
  /** Quote */
  readonly quote: string
  /** Quoted message has expired. */
  readonly quotedMessageHasExpired: string
  /** Random Skydiving Destinations */
  readonly randomSkydivingDestinations: string
  /** Reactions */
  readonly reactions: string
  /** Reads */
  readonly reads: string
  /** Rear */
  readonly rear: string
  /** Rebuttal Type */
  readonly rebuttalType: string
  /** Recall */
  readonly recall: string
  /** Recent */
  readonly recent: string
  /** Recent Chats */
  readonly recentChats: string
  /** Recent Forwards */
  readonly recentForwards: string
  /** Recently used images */
  readonly recentlyUsedImages: string
  /** Recipient */
  readonly recipient: string
  /** Reconnect */
  readonly reconnect: string
  /** Recreate */
  readonly recreate: string
  /** Referral Reward from a Friend */
  readonly referralRewardFromAFriend: string
  /** Referral reward points from a friend {1} have been credited */
  readonly referralRewardPointsFromAFriendCountHaveBeenCredited: (a1: string | number) => string
  /** Referrals */
  readonly referrals: string
  /** Refine Text */
  readonly refineText: string
  /** Refresh */
  readonly refresh: string
  /** Regarding Credits: */
  readonly regardingCredits: string
  /** Regarding credits: *New daily credits are available to all users and reset every day; *Monthly subscription credits can be obtained via subscription and automatically reset monthly based on the subscription date; *Other credits can be obtained through tasks, purchases, etc., each with different expiration dates; *Credits may be adjusted due to proportional relationships such as tokens, but will not affect your available limit; *Credits are used in the order of expiration date priority; for other details, please refer to the terms. */
  readonly regardingCreditsNewDailyCreditsAreAvailableToAllUsersAndResetEveryDayMonthlySubscriptionCreditsCanBeObtainedViaSubscriptionAndAutomaticallyResetMonthlyBasedOnTheSubscriptionDateOtherCreditsCanBeObtainedThroughTasksPurchasesEtcEachWithDifferentExpirationDatesCreditsMayBeAdjustedDueToProportionalRelationshipsSuchAsTokensButWillNotAffectYourAvailableLimitCreditsAreUsedInTheOrderOfExpirationDatePriorityForOtherDetailsPleaseReferToTheTerms: string
  /** Regenerate */
  readonly regenerate: string
  /** Reject */
  readonly reject: string
  /** Related Videos */
  readonly relatedVideos: string
  /** Release to edit text */
  readonly releaseToEditText: string
  /** Release to send */
  readonly releaseToSend: string
  /** Release Updates */
  readonly releaseUpdates: string
  /** Remaining Tasks */
  readonly remainingTasks: string
  /** Remaining {1} */
  readonly remainingXxx: (a1: string | number) => string
  /** Remix */
  readonly remix: string
  /** Remix */
  readonly remix2: string
  /** Remix successful! Your content is being generated... */
  readonly remixSuccessfulYourContentIsBeingGenerated: string
  /** Remove */
  readonly remove: string
  /** Remove BG */
  readonly removeBG: string
  /** Remove group members "{1}"? */
  readonly removeGroupMembersUsernick: (a1: string | number) => string
  /** Remove Watermark */
  readonly removeWatermark: string
  /** Removed successfully */
  readonly removedSuccessfully: string
  /** Rename */
  readonly rename: string
  /** Reopen the app */
  readonly reopenTheApp: string
  /** Replace Image */
  readonly replaceImage: string
  /** Replay */
  readonly replay: string
  /** Replay finished */
  readonly replayFinished: string
  /** Replaying generated content... */
  readonly replayingGeneratedContent: string
  /** Reply for me */
  readonly replyForMe: string
  /** reply your comment */
  readonly replyYourComment: string
  /** reply your post */
  readonly replyYourPost: string
  /** Report */
  readonly report: string
  /** Request timed out. Please try again. */
  readonly requestTimedOutPleaseTryAgain: string
  /** Research */
  readonly research: string
  /** Research for {1} seconds */
  readonly researchForZdSeconds: (a1: string | number) => string
  /** Research Requests */
  readonly researchRequests: string
  /** Reset */
  readonly reset: string
  /** Reset Password */
  readonly resetPassword: string
  /** Reset Your Password */
  readonly resetYourPassword: string
  /** Resets weekly */
  readonly resetsWeekly: string
  /** Resolution */
  readonly resolution: string
  /** Restart */
  readonly restart: string
  /** Restore */
  readonly restore: string
  /** Restore failed. Please check your connection and try again. */
  readonly restoreFailedPleaseCheckYourConnectionAndTryAgain: string
  /** Results */
  readonly results: string
  /** Retrieving... */
  readonly retrieving: string
  /** Retry */
  readonly retry: string
  /** Role */
  readonly role: string
  /** Romantic Type */
  readonly romanticType: string
  /** Sagittarius */
  readonly sagittarius: string
  /** Save */
  readonly save: string
  /** Save Draft */
  readonly saveDraft: string
  /** Save to Album */
  readonly saveToAlbum: string
  /** Save to Contact */
  readonly saveToContact: string
  /** Saved */
  readonly saved: string
  /** Saved successfully */
  readonly savedSuccessfully: string
  /** saveError */
  readonly saveerror: string
  /** saveFailed */
  readonly savefailed: string
  /** saveSuccess */
  readonly savesuccess: string
  /** Saving… */
  readonly saving: string
  /** Scan */
  readonly scan: string
  /** Scan QR Code */
  readonly scanQrCode: string
  /** Scan QR code to join the group. */
  readonly scanQrCodeToJoinTheGroup: string
  /** Scan Results */
  readonly scanResults: string
  /** Scan the QR code to find me on Zorvi! */
  readonly scanTheQrCodeToFindMeOnZorvi: string
  /** Scan to add friends, or search below. */
  readonly scanToAddFriendsOrSearchBelow: string
  /** Scan to join */
  readonly scanToJoin: string
  /** Scene image generated */
  readonly sceneImageGenerated: string
  /** Scene video generated */
  readonly sceneVideoGenerated: string
  /** Scorpio */
  readonly scorpio: string
  /** Screen preview */
  readonly screenPreview: string
  /** SD */
  readonly sd: string
  /** Search */
  readonly search: string
  /** Search by name, email or phone */
  readonly searchByNameEmailOrPhone: string
  /** Search for a country */
  readonly searchForACountry: string
  /** Search Group */
  readonly searchGroup: string
  /** Search members */
  readonly searchMembers: string
  /** Search name or number */
  readonly searchNameOrNumber: string
  /** Search news */
  readonly searchNews: string
  /** Search Sources */
  readonly searchSources: string
  /** Seconds */
  readonly seconds: string
  /** Secret */
  readonly secret: string
  /** See fewer posts from this user */
  readonly seeFewerPostsFromThisUser: string
  /** See fewer posts like this */
  readonly seeFewerPostsLikeThis: string
  /** Seems to be disconnected from the internet */
  readonly seemsToBeDisconnectedFromTheInternet: string
  /** Select */
  readonly select: string
  /** Select Members */
  readonly selectMembers: string
  /** Select {1} images */
  readonly selectNumImages: (a1: string | number) => string
  /** Select Style */
  readonly selectStyle: string
  /** Select Topic */
  readonly selectTopic: string
  /** Selected */
  readonly selected: string
  /** Selected Hashtags */
  readonly selectedHashtags: string
  /** Send */
  readonly send: string
  /** Send message */
  readonly sendMessage: string
  /** Send to TaZuri */
  readonly sendToTazuri: string
  /** Senior Editor */
  readonly seniorEditor: string
  /** Sent */
  readonly sent: string
  /** Server connection failed */
  readonly serverConnectionFailed: string
  /** Service is still starting. */
  readonly serviceIsStillStarting: string
  /** Session expired. Please log in again. */
  readonly sessionExpiredPleaseLogInAgain: string
  /** Set as my avatar */
  readonly setAsMyAvatar: string
  /** Set Character */
  readonly setCharacter: string
  /** Set Hash Tag */
  readonly setHashTag: string
  /** Set Name */
  readonly setName: string
  /** Set Now */
  readonly setNow: string
  /** Set password */
  readonly setPassword: string
  /** Setting Teen Mode */
  readonly settingTeenMode: string
  /** Settings */
  readonly settings: string
  /** Sexy Type */
  readonly sexyType: string
  /** Share */
  readonly share: string
  /** Share Chat */
  readonly shareChat: string
  /** Share failed */
  readonly shareFailed: string
  /** Share Group */
  readonly shareGroup: string
  /** Share Link */
  readonly shareLink: string
  /** Share More */
  readonly shareMore: string
  /** Share via another app */
  readonly shareViaAnotherApp: string
  /** Share your inspiration */
  readonly shareYourInspiration: string
  /** Share your invitation code */
  readonly shareYourInvitationCode: string
  /** Share your invitation link */
  readonly shareYourInvitationLink: string
  /** Share your invitation link with friends to get {1} credits each. */
  readonly shareYourInvitationLinkWithFriendsToGetCountCreditsEach: (a1: string | number) => string
  /** Share Code */
  readonly sharecode: string
  /** Sheet */
  readonly sheet: string
  /** Shuffle */
  readonly shuffle: string
  /** Shutter Button */
  readonly shutterButton: string
  /** Sign In */
  readonly signIn: string
  /** Sign Out */
  readonly signOut: string
  /** Sign Up */
  readonly signUp: string
  /** Simply verify your linked mobile phone number in one step to complete basic account settings. */
  readonly simplyVerifyYourLinkedMobilePhoneNumberInOneStepToCompleteBasicAccountSettings: string
  /** Sitting on the Head */
  readonly sittingOnTheHead: string
  /** Skip */
  readonly skip: string
  /** Sleazy Type */
  readonly sleazyType: string
  /** Slides */
  readonly slides: string
  /** Smart Edit */
  readonly smartEdit: string
  /** Socratic Type */
  readonly socraticType: string
  /** Some functions are restricted; game functions are unavailable. */
  readonly someFunctionsAreRestrictedGameFunctionsAreUnavailable: string
  /** Some functions may not work properly in this mode. */
  readonly someFunctionsMayNotWorkProperlyInThisMode: string
  /** Someone is typing... */
  readonly someoneIsTyping: string
  /** Someone @me */
  readonly someoneMe: string
  /** Sorry, the invitation code has reached its maximum usage limit. */
  readonly sorryTheInvitationCodeHasReachedItsMaximumUsageLimit: string
  /** Sorry, we’re at full capacity right now. Please try again tomorrow. */
  readonly sorryWereAtFullCapacityRightNowPleaseTryAgainTomorrow: string
  /** Sorry, your {1} task failed. Please try again later. */
  readonly sorryYourTitleTaskFailedPleaseTryAgainLater: (a1: string | number) => string
  /** Sources */
  readonly sources: string
  /** Spectate */
  readonly spectate: string
  /** Spent */
  readonly spent: string
  /** Spicy Gossip Club */
  readonly spicyGossipClub: string
  /** Split Layers */
  readonly splitLayers: string
  /** Sports */
  readonly sports: string
  /** Sports & Fitness */
  readonly sportsFitness: string
  /** Sports Rush */
  readonly sportsRush: string
  /** Start a new game to continue your journey. */
  readonly startANewGameToContinueYourJourney: string
  /** Start a task for you */
  readonly startATaskForYou: string
  /** Start speaking */
  readonly startSpeaking: string
  /** Started by {1} */
  readonly startedByXx: (a1: string | number) => string
  /** started following you */
  readonly startedFollowingYou: string
  /** Starter */
  readonly starter: string
  /** Starting a new game will overwrite the current progress. Do you want to continue? */
  readonly startingANewGameWillOverwriteTheCurrentProgressDoYouWantToContinue: string
  /** Sticky on Top */
  readonly stickyOnTop: string
  /** Stop recording */
  readonly stopRecording: string
  /** Submission successful! You have unlocked access. */
  readonly submissionSuccessfulYouHaveUnlockedAccess: string
  /** Submit */
  readonly submit: string
  /** Subscribe */
  readonly subscribe: string
  /** Subscribe now or invite a friend to unlock a game chapter for free! */
  readonly subscribeNowOrInviteAFriendToUnlockAGameChapterForFree: string
  /** Subscribe to get more premium features */
  readonly subscribeToGetMorePremiumFeatures: string
  /** Subscription restored successfully. */
  readonly subscriptionRestoredSuccessfully: string
  /** Subscription Successful! */
  readonly subscriptionSuccessful: string
  /** Successfully invite */
  readonly successfullyInvite: string
  /** Successfully joined! I have also prepared the hottest interest groups of the moment. Hurry up and join to discuss together! */
  readonly successfullyJoinedIHaveAlsoPreparedTheHottestInterestGroupsOfTheMomentHurryUpAndJoinToDiscussTogether: string
  /** Successfully joined! Please enjoy Zorvi to the fullest! */
  readonly successfullyJoinedPleaseEnjoyZorviToTheFullest: string
  /** Supports mentioning up to 20 people at the same time. */
  readonly supportsMentioningUpToPeopleAtTheSameTime: string
  /** Supports uploading up to {1} images. */
  readonly supportsUploadingUpToZdImages: (a1: string | number) => string
  /** Swap Image */
  readonly swapImage: string
  /** Swipe left */
  readonly swipeLeft: string
  /** Swipe right */
  readonly swipeRight: string
  /** Switch path */
  readonly switchPath: string
  /** Switch to */
  readonly switchTo: string
  /** Switch to PC for the full experience */
  readonly switchToPCForTheFullExperience: string
  /** Switch Wi-Fi/mobile data and retry */
  readonly switchWifimobileDataAndRetry: string
  /** System */
  readonly system: string
  /** System busy, please try again. */
  readonly systemBusyPleaseTryAgain: string
  /** Tab Topics */
  readonly tabTopics: string
  /** Take photo */
  readonly takePhoto: string
  /** Tap Settings to manage access */
  readonly tapSettingsToManageAccess: string
  /** Tap The Screen To Continue Scanning */
  readonly tapTheScreenToContinueScanning: string
  /** Tap to Copy Use Invitation Code to search in Discovery to join groups. */
  readonly tapToCopynuseShareCodeToSearchInDiscoveryToJoinGroups: string
  /** Tap to record */
  readonly tapToRecord: string
  /** Tap to select a reaction */
  readonly tapToSelectAReaction: string
  /** Tap to take photo */
  readonly tapToTakePhoto: string
  /** Tap to take photo, hold to record */
  readonly tapToTakePhotoHoldToRecord: string
  /** Tap to update the App */
  readonly tapToUpdateTheApp: string
  /** Task completed */
  readonly taskCompleted: string
  /** Task failed */
  readonly taskFailed: string
  /** Task stopped manually */
  readonly taskStoppedManually: string
  /** {1} tasks in progress */
  readonly taskcountTasksInProgress: (a1: string | number) => string
  /** Tasks */
  readonly tasks: string
  /** Tasks deleted as requested. Current pending tasks: {1}. Would you like me to show all pending tasks? */
  readonly tasksDeletedAsRequestedCurrentPendingTasksRemainingcountWouldYouLikeMeToShowAllPendingTasks: (a1: string | number) => string
  /** Tasks in progress */
  readonly tasksInProgress: string
  /** {1} task in progress... */
  readonly tasktypeTaskInProgress: (a1: string | number) => string
  /** Taurus */
  readonly taurus: string
  /** Tazuri */
  readonly tazuri: string
  /** Tazuri Chat */
  readonly tazuriChat: string
  /** Tech */
  readonly tech: string
  /** Tech & Future */
  readonly techFuture: string
  /** Tech Hype */
  readonly techHype: string
  /** Teen Mode */
  readonly teenMode: string
  /** Teen Mode can be found in the "Settings" option */
  readonly teenModeCanBeFoundInTheSettingsOption: string
  /** Teen Mode is disabled. */
  readonly teenModeIsDisabled: string
  /** Teen Mode is enabled. */
  readonly teenModeIsEnabled: string
  /** Teen Mode is now available */
  readonly teenModeIsNowAvailable: string
  /** Template */
  readonly template: string
  /** Template Center */
  readonly templateCenter: string
  /** Template does not exist */
  readonly templateDoesNotExist: string
  /** Template Library */
  readonly templateLibrary: string
  /** Template unlocked! Enjoy your experience! */
  readonly templateUnlockedEnjoyYourExperience: string
  /** Terms Of Service */
  readonly termsOfService: string
  /** Text Edit */
  readonly textEdit: string
  /** Thanks for making us aware. Your report: crucial in helping us maintain a safe and respectful community. */
  readonly thanksForMakingUsAwareYourReportCrucialInHelpingUsMaintainASafeAndRespectfulCommunity: string
  /** The AI generation process failed. */
  readonly theAiGenerationProcessFailed: string
  /** The app can only access partial resources. */
  readonly theAppCanOnlyAccessPartialResources: string
  /** The app can only access partial resources and albums. */
  readonly theAppCanOnlyAccessPartialResourcesAndAlbums: string
  /** The current version doesn’t support this message type. Please update the app. */
  readonly theCurrentVersionDoesntSupportThisMessageTypePleaseUpdateTheApp: string
  /** 2. The diamond count updates on the 1st of every month. */
  readonly theDiamondCountUpdatesOnThe1stOfEveryMonth: string
  /** The Following Content Has Been Scanned */
  readonly theFollowingContentHasBeenScanned: string
  /** The game is being created. Please wait... */
  readonly theGameIsBeingCreatedPleaseWait: string
  /** The generation process failed. */
  readonly theGenerationProcessFailed: string
  /** The group is currently in a call */
  readonly theGroupIsCurrentlyInACall: string
  /** The language used in the user interface */
  readonly theLanguageUsedInTheUserInterface: string
  /** The phone number is invalid */
  readonly thePhoneNumberIsInvalid: string
  /** The remix generation process failed. */
  readonly theRemixGenerationProcessFailed: string
  /** The template generation process failed. */
  readonly theTemplateGenerationProcessFailed: string
  /** The video pauses here for now. */
  readonly theVideoPausesHereForNow: string
  /** Then US$9.95 per month starting {1} */
  readonly thenUs995PerMonthStartingDate: (a1: string | number) => string
  /** There are currently {1} pending tasks: */
  readonly thereAreCurrentlyTotalPendingTasksTask: (a1: string | number) => string
  /** These are the videos I found for you: */
  readonly theseAreTheVideosIFoundForYou: string
  /** Thinking... */
  readonly thinking: string
  /** This account has been deactivated */
  readonly thisAccountHasBeenDeactivated: string
  /** This action can’t be undone. Are you sure you want to delete it? */
  readonly thisActionCantBeUndoneAreYouSureYouWantToDeleteIt: string
  /** This app requires camera access to let you take a photo for your profile picture. */
  readonly thisAppRequiresCameraAccessToLetYouTakeAPhotoForYourProfilePicture: string
  /** This email has already been registered. Please change your email or cancel the account before rebinding. */
  readonly thisEmailHasAlreadyBeenRegisteredPleaseChangeYourEmailOrCancelTheAccountBeforeRebinding: string
  /** This email is not on Zorvi. */
  readonly thisEmailIsNotOnZorvi: string
  /** This filter is from the Zorvi AI native game “{1}”. Tap above to play now. */
  readonly thisFilterIsFromTheZorviAiNativeGameGametitleTapAboveToPlayNow: (a1: string | number) => string
  /** This game is in progress. You can watch the action live. */
  readonly thisGameIsInProgressYouCanWatchTheActionLive: string
  /** This group chat has been disbanded */
  readonly thisGroupChatHasBeenDisbanded: string
  /** This group chat is no longer available and can’t be joined. */
  readonly thisGroupChatIsNoLongerAvailableAndCantBeJoined: string
  /** This invitation code cannot be changed after submission. Please double-check before submitting. */
  readonly thisInvitationCodeCannotBeChangedAfterSubmissionPleaseDoublecheckBeforeSubmitting: string
  /** This is your own QR code. */
  readonly thisIsYourOwnQrCode: string
  /** This isn't helpful */
  readonly thisIsntHelpful: string
  /** This message requires the latest version. */
  readonly thisMessageRequiresTheLatestVersion: string
  /** This message requires the latest version. Tap to update the App. */
  readonly thisMessageRequiresTheLatestVersionTapToUpdateTheApp: string
  /** This mobile number is already registered. Please change your mobile number or cancel the account before rebinding. */
  readonly thisMobileNumberIsAlreadyRegisteredPleaseChangeYourMobileNumberOrCancelTheAccountBeforeRebinding: string
  /** This phone number is not on Zrovi. */
  readonly thisPhoneNumberIsNotOnZrovi: string
  /** This slide is being edited */
  readonly thisSlideIsBeingEdited: string
  /** This template comes with premium features. Unlock full access in one tap! */
  readonly thisTemplateComesWithPremiumFeaturesUnlockFullAccessInOneTap: string
  /** This world belongs to an older version. */
  readonly thisWorldBelongsToAnOlderVersion: string
  /** Thought for {1} seconds */
  readonly thoughtForXSeconds: (a1: string | number) => string
  /** Time-Sensitive */
  readonly timesensitive: string
  /** To allow you to send images for recognition, interaction, or setting your avatar, please allow Zorvi to access your camera. */
  readonly toAllowYouToSendImagesForRecognitionInteractionOrSettingYourAvatarPleaseAllowZorviToAccessYourCamera: string
  /** To allow you to send images for recognition, interaction, or setting your avatar, please allow Zorvi to access your photo library. */
  readonly toAllowYouToSendImagesForRecognitionInteractionOrSettingYourAvatarPleaseAllowZorviToAccessYourPhotoLibrary: string
  /** To disable Teen Mode, please use the password below. */
  readonly toDisableTeenModePleaseUseThePasswordBelow: string
  /** To protect the healthy development of minors, we have specially introduced Teen Mode. Some functions may not work properly in this mode. Guardians are requested to actively select and set a password. */
  readonly toProtectTheHealthyDevelopmentOfMinorsWeHaveSpeciallyIntroducedTeenModeSomeFunctionsMayNotWorkProperlyInThisModeGuardiansAreRequestedToActivelySelectAndSetAPassword: string
  /** To save generated images, please allow Zorvi to save images to your photo library. */
  readonly toSaveGeneratedImagesPleaseAllowZorviToSaveImagesToYourPhotoLibrary: string
  /** To verify your identity, please allow sending SMS verification code. */
  readonly toVerifyYourIdentityPleaseAllowSendingSmsVerificationCode: string
  /** Today */
  readonly today: string
  /** Tone */
  readonly tone: string
  /** Toolbox */
  readonly toolbox: string
  /** Total after trial */
  readonly totalAfterTrial: string
  /** Total Earned */
  readonly totalEarned: string
  /** Total Zorvi Credits */
  readonly totalZorviCredits: string
  /** Transcribing... */
  readonly transcribing: string
  /** Transcription enabled. Loading data… */
  readonly transcriptionEnabledLoadingData: string
  /** Translation */
  readonly translation: string
  /** Travel Packs */
  readonly travelPacks: string
  /** Trends & Hot Topics */
  readonly trendsHotTopics: string
  /** Try Again */
  readonly tryAgain: string
  /** Try More */
  readonly tryMore: string
  /** Try more advanced features on PC */
  readonly tryMoreAdvancedFeaturesOnPC: string
  /** Try Now */
  readonly tryNow: string
  /** Try one of these: */
  readonly tryOneOfThese: string
  /** Try This Game */
  readonly tryThisGame: string
  /** Try @Zorvi and see what Zorvi can do! */
  readonly tryZorviAndSeeWhatZorviCanDo: string
  /** Try Zorvi {1} */
  readonly tryZorviPlus: (a1: string | number) => string
  /** Tune off background music and Auto Voice */
  readonly tuneOffBackgroundMusicAndAutoVoice: string
  /** Turn off background music */
  readonly turnOffBackgroundMusic: string
  /** Turn off Teen Mode */
  readonly turnOffTeenMode: string
  /** Two passwords are inconsistent */
  readonly twoPasswordsAreInconsistent: string
  /** Type Freely */
  readonly typeFreely: string
  /** Type or hold to talk */
  readonly typeOrHoldToTalk: string
  /** Ultra HD */
  readonly ultraHd: string
  /** Unable to access all resources */
  readonly unableToAccessAllResources: string
  /** Unable to recognize words */
  readonly unableToRecognizeWords: string
  /** Unlock advanced features on PC */
  readonly unlockAdvancedFeaturesOnPC: string
  /** Unlock All Templates */
  readonly unlockAllTemplates: string
  /** Unlock Benefits */
  readonly unlockBenefits: string
  /** Unlock for */
  readonly unlockFor: string
  /** Unlock full features on desktop */
  readonly unlockFullFeaturesOnDesktop: string
  /** Unlock Hidden Experience */
  readonly unlockHiddenExperience: string
  /** Unlock Premium Template */
  readonly unlockPremiumTemplate: string
  /** Unlock Privileges */
  readonly unlockPrivileges: string
  /** Unlock Template Benefits */
  readonly unlockTemplateBenefits: string
  /** Unlock This Template */
  readonly unlockThisTemplate: string
  /** Unlock to remove watermark */
  readonly unlockToRemoveWatermark: string
  /** Unlock Videos */
  readonly unlockVideos: string
  /** Unlock with {1} credits */
  readonly unlockWithCredits: (a1: string | number) => string
  /** Unlock with Invitation Code */
  readonly unlockWithInvitationCode: string
  /** Unsupported file type */
  readonly unsupportedFileType: string
  /** Unwatermark */
  readonly unwatermark: string
  /** Update */
  readonly update: string
  /** Update failed. Please try again later. */
  readonly updateFailedPleaseTryAgainLater: string
  /** Update Password */
  readonly updatePassword: string
  /** Update password successfully */
  readonly updatePasswordSuccessfully: string
  /** Upgrade */
  readonly upgrade: string
  /** UPGRADE */
  readonly upgradeBig: string
  /** Upgrade now for exclusive benefits! */
  readonly upgradeNowForExclusiveBenefits: string
  /** Upgrade Plan */
  readonly upgradePlan: string
  /** You've reached your {1} creation limit. Upgrade to Zorvi Plus or try again in 1 day. */
  readonly upgradeSubscribeDialogText: (a1: string | number) => string
  /** Upgrade to Plus for exclusive benefits! */
  readonly upgradeToPlusForExclusiveBenefits: string
  /** Upgrade to unlock more benefits */
  readonly upgradeToUnlockMoreBenefits: string
  /** Upgrade to unlock more perks */
  readonly upgradeToUnlockMorePerks: string
  /** Upgrade to {1} */
  readonly upgradeToXx: (a1: string | number) => string
  /** Upgrade to Zorvi Plus or try again tomorrow after {1}. */
  readonly upgradeToZorviPlusOrTryAgainTomorrowAfterTime: (a1: string | number) => string
  /** UPGRADE YOUR PLAN */
  readonly upgradeYourPlan: string
  /** Upgrade your plan to continue upgrade */
  readonly upgradeYourPlanToContinueUpgrade: string
  /** Upload */
  readonly upload: string
  /** Upload a custom avatar to appear in the game's story videos */
  readonly uploadACustomAvatarToAppearInTheGamesStoryVideos: string
  /** Upload an image and tap Generate. */
  readonly uploadAnImageAndTapGenerate: string
  /** Upload an image matching the filter subject. */
  readonly uploadAnImageMatchingTheFilterSubject: string
  /** Upload Image */
  readonly uploadImage: string
  /** Upload your photo to appear in the game */
  readonly uploadYourPhotoToAppearInTheGame: string
  /** Uploaded subject replaces the reference subject */
  readonly uploadedSubjectReplacesTheReferenceSubject: string
  /** Uploading file, please wait... */
  readonly uploadingFilePleaseWait: string
  /** Usage */
  readonly usage: string
  /** Use Camera */
  readonly useCamera: string
  /** Use 6+ characters with letters, numbers & symbols */
  readonly useCharactersWithLettersNumbersSymbols: string
  /** Use Context */
  readonly useContext: string
  /** Use Invitation Code to join this group. */
  readonly useInvitationCodeToJoinThisGroup: string
  /** Use Invitation Code to join this group. */
  readonly useShareCodeToJoinThisGroup: string
  /** Use This Template */
  readonly useThisTemplate: string
  /** User */
  readonly user: string
  /** User Access */
  readonly userAccess: string
  /** User {1} has insufficient quota, slides remaining: {2}, slides required quota: {3}, research remaining: {4}, research required quota: {5}. You can choose tasks with enough quota to execute. */
  readonly userUsernameHasInsufficientQuotaSlidesRemainingSlidesremainingcountSlidesRequiredQuotaSlidesplancountResearchRemainingResearchremainingcountResearchRequiredQuotaResearchplancountYouCanChooseTasksWithEnoughQuotaToExecute: (a1: string | number, a2: string | number, a3: string | number, a4: string | number, a5: string | number) => string
  /** Username */
  readonly username: string
  /** "{1}" changed the group name to "{2}". */
  readonly usernameChangedTheGroupNameToNewName: (a1: string | number, a2: string | number) => string
  /** {1} created a group. */
  readonly usernameCreatedAGroup: (a1: string | number) => string
  /** {1} is now the group manager. */
  readonly usernameIsNowTheGroupManager: (a1: string | number) => string
  /** {1} joined the group via {2} */
  readonly usernameJoinedTheGroupViaJointype: (a1: string | number, a2: string | number) => string
  /** {1} recalled a message. */
  readonly usernameRecalledAMessage: (a1: string | number) => string
  /** {1}, Zorvi & Their Friends */
  readonly usernameZorviTheirFriends: (a1: string | number) => string
  /** {1} invited "{2}" to join the group chat. */
  readonly usernickInvitedUsernamesToJoinTheGroupChat: (a1: string | number, a2: string | number) => string
  /** Users with Access */
  readonly usersWithAccess: string
  /** Uses */
  readonly uses: string
  /** Using it more often will improve your information flow. */
  readonly usingItMoreOftenWillImproveYourInformationFlow: string
  /** Using tool */
  readonly usingTool: string
  /** Vehicles & Mobility */
  readonly vehiclesMobility: string
  /** Verification Code */
  readonly verificationCode: string
  /** Verification code cannot be empty */
  readonly verificationCodeCannotBeEmpty: string
  /** Verification code sent to {1} */
  readonly verificationCodeSentToXxxemailcom: (a1: string | number) => string
  /** Verification failed */
  readonly verificationFailed: string
  /** Verification successful */
  readonly verificationSuccessful: string
  /** Verify Your Phone Number */
  readonly verifyYourPhoneNumber: string
  /** Version {1} is now available. */
  readonly versionIsNowAvailable: (a1: string | number) => string
  /** Video */
  readonly video: string
  /** Video is being generated... */
  readonly videoIsBeingGenerated: string
  /** Video Recording */
  readonly videoRecording: string
  /** View */
  readonly view: string
  /** View all */
  readonly viewAll: string
  /** View All Comments */
  readonly viewAllComments: string
  /** View Details */
  readonly viewDetails: string
  /** View Mode */
  readonly viewMode: string
  /** View More Characters */
  readonly viewMoreCharacters: string
  /** View More Games */
  readonly viewMoreGames: string
  /** View More Plots */
  readonly viewMorePlots: string
  /** View Now */
  readonly viewNow: string
  /** View Plan */
  readonly viewPlan: string
  /** Viewer */
  readonly viewer: string
  /** Virgo */
  readonly virgo: string
  /** Voice */
  readonly voice: string
  /** Voice call creation failed, possibly due to network instability. Please try again. */
  readonly voiceCallCreationFailedPossiblyDueToNetworkInstabilityPleaseTryAgain: string
  /** Voice call ended */
  readonly voiceCallEnded: string
  /** This voice call is full: {1} people can join. */
  readonly voiceCallIsFull: (a1: string | number) => string
  /** Up to {1} people can join a voice call. */
  readonly voiceCallTakesXPeople: (a1: string | number) => string
  /** Waiting */
  readonly waiting: string
  /** Waiting for a reply, please hold on～ */
  readonly waitingForAReplyPleaseHoldOn: string
  /** Waiting for the game to begin */
  readonly waitingForTheGameToBegin: string
  /** Waiting for the host to unlock the experience... */
  readonly waitingForTheHostToUnlockTheExperience: string
  /** Waiting for your friend to join and start the game.. */
  readonly waitingForYourFriendToJoinAndStartTheGame: string
  /** Wallet */
  readonly wallet: string
  /** We couldn’t find any topics related to your search. Please try searching for other content. */
  readonly weCouldntFindAnyTopicsRelatedToYourSearchPleaseTrySearchingForOtherContent: string
  /** We detected that your subscription was purchased through {1}. To avoid any issues, please upgrade there. */
  readonly weDetectedThatYourSubscriptionWasPurchasedThroughZorviToAvoidAnyIssuesPleaseUpgradeThere: (a1: string | number) => string
  /** We need access to save downloaded images or videos to your photo library. */
  readonly weNeedAccessToSaveDownloadedImagesOrVideosToYourPhotoLibrary: string
  /** We need access to your microphone for voice interaction. */
  readonly weNeedAccessToYourMicrophoneForVoiceInteraction: string
  /** We need access to your photo library so you can select a picture for your profile. */
  readonly weNeedAccessToYourPhotoLibrarySoYouCanSelectAPictureForYourProfile: string
  /** We need location permission to use Discovery. */
  readonly weNeedLocationPermissionToUseDiscovery: string
  /** We need to access the contacts to add group members. */
  readonly weNeedToAccessTheContactsToAddGroupMembers: string
  /** We need to access your photo library to select images. */
  readonly weNeedToAccessYourPhotoLibraryToSelectImages: string
  /** We need to recognize your speech to convert it to text for interaction. */
  readonly weNeedToRecognizeYourSpeechToConvertItToTextForInteraction: string
  /** We need to save images to your photo library. */
  readonly weNeedToSaveImagesToYourPhotoLibrary: string
  /** We need to use Bluetooth to connect to your headset for voice interaction. */
  readonly weNeedToUseBluetoothToConnectToYourHeadsetForVoiceInteraction: string
  /** We need to use your camera to take photos. */
  readonly weNeedToUseYourCameraToTakePhotos: string
  /** Wealth & Business */
  readonly wealthBusiness: string
  /** Weird Kitchen */
  readonly weirdKitchen: string
  /** WELCOME */
  readonly welcome: string
  /** Welcome to Dunu */
  readonly welcomeToDunu: string
  /** Welcome to join */
  readonly welcomeToJoin: string
  /** Welcome to Zorvi */
  readonly welcomeToZorvi: string
  /** Welcome to Zorvi Group Chat!  I can join anytime to chat, create media, or help make research and slides.  Let’s start now!  */
  readonly welcomeToZorviGroupChatICanJoinAnytimeToChatCreateMediaOrHelpMakeResearchAndSlidesLetsStartNow: string
  /** Welcome to Zorvi group chat！ I can join the Group Chat to participate in conversations at any time, generate images or videos, and also help group members create research reports and slides whenever they need.  Let's create a Group Chat!Right now! {1} */
  readonly welcomeToZorviGroupChatICanJoinTheGroupChatToParticipateInConversationsAtAnyTimeGenerateImagesOrVideosAndAlsoHelpGroupMembersCreateResearchReportsAndSlidesWheneverTheyNeedLetsCreateAGroupChatrightNowCreategroup: (a1: string | number) => string
  /** Wellness Boost */
  readonly wellnessBoost: string
  /** were angry */
  readonly wereAngry: string
  /** were sad */
  readonly wereSad: string
  /** were surprised */
  readonly wereSurprised: string
  /** What? */
  readonly what: string
  /** What are you looking for? */
  readonly whatAreYouLookingFor: string
  /** What data would you like to analyze? */
  readonly whatDataWouldYouLikeToAnalyze: string
  /** What kind of PPT do you want to create? */
  readonly whatKindOfPptDoYouWantToCreate: string
  /** What’s the problem? */
  readonly whatsTheProblem: string
  /** When it’s ready, it’ll show up in your news feed. */
  readonly whenItsReadyItllShowUpInYourNewsFeed: string
  /** Wide Research */
  readonly wideResearch: string
  /** With filters, let your imagination soar! */
  readonly withFiltersLetYourImaginationSoar: string
  /** Work */
  readonly work: string
  /** Worker Type */
  readonly workerType: string
  /** Wow Type */
  readonly wowtype: string
  /** Write Something */
  readonly writeSomething: string
  /** {1} members in voice... */
  readonly xMembersInVoice: (a1: string | number) => string
  /** {1} Games Live Now */
  readonly xxGamesLiveNow: (a1: string | number) => string
  /** {1} people have already joined. Come join us! */
  readonly xxPeopleHaveAlreadyJoinedComeJoinUs: (a1: string | number) => string
  /** {1} people have already joined.Come join us! */
  readonly xxPeopleHaveAlreadyJoinedcomeJoinUs: (a1: string | number) => string
  /** {1} changed the group name */
  readonly xxxChangedTheGroupName: (a1: string | number) => string
  /** {1} days ago */
  readonly xxxDaysAgo: (a1: string | number) => string
  /** {1} has invited you to collaborate on editing "{1}". */
  readonly xxxHasInvitedYouToCollaborateOnEditingXxx: (a1: string | number) => string
  /** {1} has invited you to collaborate on reviewing "{1}". */
  readonly xxxHasInvitedYouToCollaborateOnReviewingXxx: (a1: string | number) => string
  /** {1} has started a voice call */
  readonly xxxHasStartedAVoiceCall: (a1: string | number) => string
  /** {1} hours ago */
  readonly xxxHoursAgo: (a1: string | number) => string
  /** {1} Images & Videos */
  readonly xxxImagesVideos: (a1: string | number) => string
  /** {1} invites you to join the "{2}" group call. */
  readonly xxxInvitesYouToJoinTheXyzGroupCall: (a1: string | number, a2: string | number) => string
  /** {1} minutes ago */
  readonly xxxMinutesAgo: (a1: string | number) => string
  /** {1} off for the first month */
  readonly xxxOffForTheFirstMonth: (a1: string | number) => string
  /** year */
  readonly year: string
  /** yesterday */
  readonly yesterday: string
  /** You */
  readonly you: string
  /** You allowed partial access. We recommend granting “Access to All Resources”. */
  readonly youAllowedPartialAccessnweRecommendGrantingAccessToAllResources: string
  /** You are already friends~ */
  readonly youAreAlreadyFriends: string
  /** You are currently using your membership watermark removal privilege. After unlocking, you can enjoy 30 days of premium access. */
  readonly youAreCurrentlyUsingYourMembershipWatermarkRemovalPrivilegeAfterUnlockingYouCanEnjoy30daysOfPremiumAccess: string
  /** You are currently using your membership watermark removal privilege. After unlocking, you can enjoy 30 days of premium access. */
  readonly youAreCurrentlyUsingYourMembershipWatermarkRemovalPrivilegeAfterUnlockingYouCanEnjoyDaysOfPremiumAccess: string
  /** You are now the group manager. */
  readonly youAreNowTheGroupManager: string
  /** You are using a premium template. Unlock to get all these features below for this template: */
  readonly youAreUsingAPremiumTemplateUnlockToGetAllTheseFeaturesBelowForThisTemplate: string
  /** You can add your own avatar and voice to the game’s story video, and you retain full creative control. */
  readonly youCanAddYourOwnAvatarAndVoiceToTheGamesStoryVideoAndYouRetainFullCreativeControl: string
  /** You can adjust how much you want to see stories about these topics using + or -. */
  readonly youCanAdjustHowMuchYouWantToSeeStoriesAboutTheseTopicsUsingOr: string
  /** You can also enable contact access permission to help you create a group chat through contacts. */
  readonly youCanAlsoEnableContactAccessPermissionToHelpYouCreateAGroupChatThroughContacts: string
  /** You can enable location access to discover nearby people and groups. */
  readonly youCanEnableLocationAccessToDiscoverNearbyPeopleAndGroups: string
  /** You can execute, modify, or remove, how would you like to proceed? */
  readonly youCanExecuteModifyOrRemoveHowWouldYouLikeToProceed: string
  /** You can invite {1} more people */
  readonly youCanInviteXxxMorePeople: (a1: string | number) => string
  /** You can keep playing and chatting without videos.Free credits will refresh tomorrow. */
  readonly youCanKeepPlayingAndChattingWithoutVideosFreeCreditsWillRefreshTomorrow: string
  /** You can manually edit the slides, or edit through conversation with Zorvi. */
  readonly youCanManuallyEditTheSlidesOrEditThroughConversationWithZorvi: string
  /** You can select content and share your feedback. */
  readonly youCanSelectContentAndShareYourFeedback: string
  /** You can't minimize a video call as Zorvi isn't authorized to use floating windows. */
  readonly youCantMinimizeAVideoCallAsZorviIsntAuthorizedToUseFloatingWindows: string
  /** You changed the group name to "{1}". */
  readonly youChangedTheGroupNameToNewname: (a1: string | number) => string
  /** You created a group. */
  readonly youCreatedAGroup: string
  /** You created the group. */
  readonly youCreatedTheGroup: string
  /** You earned {1} credits by inviting {2}. */
  readonly youEarnedXxCreditsByInvitingXxx: (a1: string | number, a2: string | number) => string
  /** You have been muted for this round. You can watch the action live. */
  readonly youHaveBeenMutedForThisRoundYouCanWatchTheActionLive: string
  /** You have been removed from the group chat. */
  readonly youHaveBeenRemovedFromTheGroupChat: string
  /** You have enabled Teen Mode, and game content is currently unavailable. */
  readonly youHaveEnabledTeenModeAndGameContentIsCurrentlyUnavailable: string
  /** You have invited xx people and received an additional {1} credits as a reward. */
  readonly youHaveInvitedXxPeopleAndReceivedAnAdditionalXxxCreditsAsAReward: (a1: string | number) => string
  /** You have no active subscription yet. You can upgrade to Zorvy Pro after your trial ends. */
  readonly youHaveNoActiveSubscriptionYetYouCanUpgradeToZorvyProAfterYourTrialEnds: string
  /** You haven’t bound your phone number yet.  Binding your phone number will allow you to use group chats better! {1} */
  readonly youHaventBoundYourPhoneNumberYetBindingYourPhoneNumberWillAllowYouToUseGroupChatsBetterBindmobile: (a1: string | number) => string
  /** You invited "{1}" to join the group chat. */
  readonly youInvitedUsernamesToJoinTheGroupChat: (a1: string | number) => string
  /** You joined the group. */
  readonly youJoinedTheGroup: string
  /** You most want to focus on */
  readonly youMostWantToFocusOn: string
  /** You recalled a message. */
  readonly youRecalledAMessage: string
  /** You received {1} credits as a new user gift. */
  readonly youReceivedXxCreditsAsANewUserGift: (a1: string | number) => string
  /** You received {1} credits from your Plus membership. */
  readonly youReceivedXxCreditsFromYourPlusMembership: (a1: string | number) => string
  /** You received {1} credits from your Pro membership. */
  readonly youReceivedXxCreditsFromYourProMembership: (a1: string | number) => string
  /** You spent {1} credits to generate content. */
  readonly youSpentXxCreditsToGenerateContent: (a1: string | number) => string
  /** You will need to wait 24 hours before registering again and receiving daily free points */
  readonly youWillNeedToWaitHoursBeforeRegisteringAgainAndReceivingDailyFreePoints: string
  /** Your account cannot be restored after deletion. */
  readonly yourAccountCannotBeRestoredAfterDeletion: string
  /** Your account has been deleted. Please register again after 24 hours */
  readonly yourAccountHasBeenDeletedPleaseRegisterAgainAfterHours: string
  /** Your account will be deleted */
  readonly yourAccountWillBeDeleted: string
  /** Your app version is outdated. Please update to play the game. */
  readonly yourAppVersionIsOutdatedPleaseUpdateToPlayTheGame: string
  /** Your content failed to generate. */
  readonly yourContentFailedToGenerate: string
  /** Your content has been generated. */
  readonly yourContentHasBeenGenerated: string
  /** Your Credits */
  readonly yourCredits: string
  /** Your current plan */
  readonly yourCurrentPlan: string
  /** Your daily bonus points have been credited to your account. */
  readonly yourDailyBonusPointsHaveBeenCreditedToYourAccount: string
  /** Your Fan */
  readonly yourFan: string
  /** Your Follow */
  readonly yourFollow: string
  /** Your friend invites you to earn points together. Click to join {1}, join Zorvi, and explore the world of AI! */
  readonly yourFriendInvitesYouToEarnPointsTogetherClickToJoinLinkJoinZorviAndExploreTheWorldOfAi: (a1: string | number) => string
  /** Your friend invites you to earn points together. Join Zorvi and explore the AI world! Click to join {1} */
  readonly yourFriendInvitesYouToEarnPointsTogetherJoinZorviAndExploreTheAiWorldClickToJoinLink: (a1: string | number) => string
  /** Your generated content and points will be permanently deleted */
  readonly yourGeneratedContentAndPointsWillBePermanentlyDeleted: string
  /** Your invitation code */
  readonly yourInvitationCode: string
  /** Your invitation link */
  readonly yourInvitationLink: string
  /** Your Nickname */
  readonly yourNickname: string
  /** Your personal QR code is here! */
  readonly yourPersonalQrCodeIsHere: string
  /** Your phone has not authorized Zorvi to use the floating window permission. Zorvi will not be able to continue performing tasks in the background for you. */
  readonly yourPhoneHasNotAuthorizedZorviToUseTheFloatingWindowPermissionZorviWillNotBeAbleToContinuePerformingTasksInTheBackgroundForYou: string
  /** Your phone has not yet authorized Zorvi to use notification permissions. Zorvi will not be able to continue performing tasks in the background for you. */
  readonly yourPhoneHasNotYetAuthorizedZorviToUseNotificationPermissionsZorviWillNotBeAbleToContinuePerformingTasksInTheBackgroundForYou: string
  /** Your plan auto-renews on {1} */
  readonly yourPlanAutorenewsOnSep: (a1: string | number) => string
  /** Your remix content failed to generate. */
  readonly yourRemixContentFailedToGenerate: string
  /** Your remix content has been generated. */
  readonly yourRemixContentHasBeenGenerated: string
  /** Your request for the design task limit has been reached. */
  readonly yourRequestForTheDesignTaskLimitHasBeenReached: string
  /** Your request for the research task limit has been reached. */
  readonly yourRequestForTheResearchTaskLimitHasBeenReached: string
  /** Your request for the slide task limit has been reached. */
  readonly yourRequestForTheSlideTaskLimitHasBeenReached: string
  /** Your request for this task limit has been reached. */
  readonly yourRequestForThisTaskLimitHasBeenReached: string
  /** Your subscription was purchased via {1}. Please continue on that platform to avoid conflicts. */
  readonly yourSubscriptionWasPurchasedViaIOSPleaseContinueOnThatPlatformToAvoidConflicts: (a1: string | number) => string
  /** Your {1} task has been successfully completed! */
  readonly yourTitleTaskHasBeenSuccessfullyCompleted: (a1: string | number) => string
  /** Your Topic */
  readonly yourTopic: string
  /** Your work is saved. */
  readonly yourWorkIsSaved: string
  /** Your work is saved. Unlock advanced features on the desktop. */
  readonly yourWorkIsSavedUnlockAdvancedFeaturesOnTheDesktop: string
  /** You’re out of credits for videos right now. You can keep playing without images or videos. Free credits refresh daily. You’ll be able to generate videos again soon. */
  readonly youreOutOfCreditsForVideosRightNowyouCanKeepPlayingWithoutImagesOrVideosfreeCreditsRefreshDailyYoullBeAbleToGenerateVideosAgainSoon: string
  /** YOUR PLAN */
  readonly yourplan: string
  /** You've been invited to a game by {1}. Do you want to join? */
  readonly youveBeenInvitedToAGameByXxxDoYouWantToJoin: (a1: string | number) => string
  /** You’ve been invited to join the Zorvi group chat. */
  readonly youveBeenInvitedToJoinTheZorviGroupChat: string
  /** You've earned {1} daily login rewards! */
  readonly youveEarnedCountDailyLoginRewards: (a1: string | number) => string
  /** You’ve reached the end */
  readonly youveReachedTheEnd: string
  /** You've reached your {1} creation limit. Upgrade to Zorvi Member or try again in 1 day. */
  readonly youveReachedYourImageCreationLimitUpgradeToZorviMemberOrTryAgainInDay: (a1: string | number) => string
  /** Zodiac */
  readonly zodiac: string
  /** Zorvi can make mistakes. Check important info. */
  readonly zorviCanMakeMistakesCheckImportantInfo: string
  /** @Zorvi for summaries, reports, or slides */
  readonly zorviForSummariesReportsOrSlides: string
  /** Zorvi helped {1} complete a {2} task. */
  readonly zorviHelpedUsernameCompleteATasktypeTask: (a1: string | number, a2: string | number) => string
  /** Zorvi Information */
  readonly zorviInformation: string
  /** Zorvi Information Updated Successfully✅ */
  readonly zorviInformationUpdatedSuccessfully: string
  /** Zorvi is collecting related news for you. */
  readonly zorviIsCollectingRelatedNewsForYou: string
  /** Zorvi is collecting related news for you. When it’s ready, it’ll show up in your news feed. */
  readonly zorviIsCollectingRelatedNewsForYouWhenItsReadyItllShowUpInYourNewsFeed: string
  /** Zorvi is executing {1}'s task. */
  readonly zorviIsExecutingNicknamesTask: (a1: string | number) => string
  /** Zorvi is processing filter information... */
  readonly zorviIsProcessingFilterInformation: string
  /** Zorvi is your omniscient assistant, instantly callable from any page with contextual memory. */
  readonly zorviIsYourOmniscientAssistantInstantlyCallableFromAnyPageWithContextualMemory: string
  /** Zorvi needs permission for full contact access to ensure you can create group chats directly from your contacts. */
  readonly zorviNeedsPermissionForFullContactAccessToEnsureYouCanCreateGroupChatsDirectlyFromYourContacts: string
  /** Zorvi Newbies Club */
  readonly zorviNewbiesClub: string
  /** Zorvi' Nickname */
  readonly zorviNickname: string
  /** Zorvi Nurket */
  readonly zorviNurket: string
  /** Zorvi Official Group */
  readonly zorviOfficialGroup: string
  /** Zorvi Persona */
  readonly zorviPersona: string
  /** Zorvi Secret */
  readonly zorviSecret: string
  /** {1} helped {2} complete a {3} task. */
  readonly zorvinameHelpedUsernameCompleteATasktypeTask: (a1: string | number, a2: string | number, a3: string | number) => string
  /** {1} is executing {2}'s task. */
  readonly zorvinameIsExecutingNicknamesTask: (a1: string | number, a2: string | number) => string
  /** {1} is processing filter information... */
  readonly zorvinameIsProcessingFilterInformation: (a1: string | number) => string
  /** {1} is thinking... */
  readonly zorvinicknameIsThinking: (a1: string | number) => string
}
