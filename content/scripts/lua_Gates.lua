-- Gates: the game asks each of these whether something is shown or open.

-- The home screen

function CurrencyHUDAvailable() return api.userData.HasCompletedFirstPrologueTask end

-- A scene that was left is paid for.
function PulseMatch3Button() return not api.narrative.CanAffordNextTask and not api.narrative.HasAlreadyActiveTask end

function DecorationEnabled() return done(0, 3) end
function DecorationUnlocked() return done(0, 3) end
function DecorationNotifierEnabled() return api.tasks.HasAvailableCustomisationTask end

function StylesUnlocked() return done(1, 1) end
function ClothingNotifierEnabled() return api.customisation.HasPurchasableStyleItems end

function MailboxEnabled() return api.social.MailboxEnabled and done(1, 3) end
function MailboxUnlocked() return MailboxEnabled() end
function SocialNotifierEnabled() return api.social.HasSocialNotifications or api.social.HasMailboxNotifications end

-- Goals are seen locked for a chapter; everything else just appears.
function GoalsEnabled() return chapter() >= 1 end
function GoalsUnlocked() return chapter() >= 2 end
function GoalsNotifierEnabled() return api.goals.HasClaimableGoals end

function ShopUnlocked() return chapter() >= 2 end
function StoreNotifierEnabled() return api.store.DailyRewardAvailable end

function SettingsNotifierEnabled() return false end

-- For "Opens in chapter [0]": the chapter as a text and as a number.
function GoalsLockedInfo() return "2", 2 end
function ShopLockedInfo() return "2", 2 end
function StylesLockedInfo() return "1", 1 end
function MailboxLockedInfo() return "1", 1 end
function DecorationLockedInfo() return "1", 1 end

-- Popups and offers. Nothing is for sale in the first hour.

-- Asked only when a reward is due.
function DailyRewardsEnabled()
  if afterScene then return false end
  gaveDaily = true
  return true
end

function CurrencyPackHubButtonsEnabled() return chapter() >= 2 and level() >= 21 end
function PromoPopupsEnabled() return CurrencyPackHubButtonsEnabled() and calm() end
function PiggyBankEnabled() return chapter() >= 2 end

local day = 24 * 60 * 60
function NewUpdatePopupEnabled() return chapter() >= 2 and calm() and api.userData.TimeSinceInstall > day end

-- After a level

function ShowMatch3RewardDoubler()
  local match3 = api.match3
  return chapter() >= 2 and match3.RewardDoublerEnabled and match3.RewardDoublerAdReady and level() >= match3.RewardDoublerRequiredLevel
end

function IsMatch3EORPastFTUEPhase() return level() > 3 end
function ShowPlayerDuringMatch3EORSequence() return true end

-- The task list

function ShouldAutoExitTaskMenu() return false end
