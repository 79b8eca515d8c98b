-- Signposts: the game calls each of these at its moment, and they say what happens next.

-- Starts a lesson that the player hasn't had, unless another one runs. Says whether it did.
local function teach(lesson)
  if api.ftue.FTUEActive or not api.ftue.FTUEEnabled or api.ftue.HasCompletedFTUE(lesson) then return false end
  api.ftue.RunFTUE(lesson, false, true)
  return true
end

-- The same for a lesson that is a step of the funnel by which a new player's first hour is followed.
local function teachStep(lesson, step)
  if not teach(lesson) then return false end
  api.ftue.FirePrimaryFTUESectionEvent(step)
  return true
end

local function affordable() return api.narrative.CanAffordNextTask end

-- The title

function OnEnteredSplashScreen() end

function StartButtonClicked()
  if api.userData.HasCompletedFirstPrologueTask then
    api.navigation.OpenHubScreen()
  else
    api.navigation.StartFirstPrologueTask()
  end
end

-- After a scene, also one that was left

function OnCompleteNarrativeTask()
  afterScene = true
  if api.narrative.ChapterStatus ~= StatusOfChapter.InProgress or not api.narrative.OnDefaultBranch then
    api.navigation.OpenTaskMenu()
  elseif level() == 1 and done(0, 1) then
    api.navigation.OpenMatch3()
  else
    api.navigation.OpenHubScreen()
  end
end

-- The player stays in the room.
function OnCompleteCustomisationTask() end

-- Coming home

-- The first of these that is due.
local function teachAtHome()
  local lessons, steps = FTUESectionId, PrimaryFTUESectionId
  local outOfStars = not affordable() and not api.narrative.HasAlreadyActiveTask
  return done(0, 1) and not done(0, 2) and affordable() and teachStep(lessons.HubWorldIntroduction, steps.b_HubIntroduction)
    or chapter() == 0 and outOfStars and teachStep(lessons.SecondNarrativeToMatch3, steps.b_Match3HubButtonIntroduction)
    or done(0, 2) and not done(0, 3) and affordable() and teach(lessons.Match3ToMainMenu)
    or done(0, 3) and api.tasks.HasAvailableCustomisationTask and teach(lessons.HubWorldFullIntroduction)
    or done(1, 1) and not afterScene and teach(lessons.HubWorldCharacterStyle)
    or api.goals.Enabled and not afterScene and teach(lessons.Goals)
end

function OnEnterHubWorldStart() gaveDaily = false end

function OnEnterHubWorldLoaded()
  if not teachAtHome() and calm() and chapter() > 5 then api.ftue.ShowAppReviewPrompt() end
end

function OnEnterHubWorldComplete() afterScene = false end

-- The task list

function OnEnterTaskMenu()
  if done(0, 1) and not done(0, 2) and affordable() then teach(FTUESectionId.TasksMenuTask01Introduction) end
  if chapter() >= 2 and api.narrative.ChapterIsLocked then teach(FTUESectionId.UnlockChapter) end
end

-- After a win

function OnEnterMatch3EOR() end
function OnEnterMatch3EORClaimed() end

-- The task or gate for which a win has led home in this run of the game.
local offered = nil

local function nextInStory()
  if api.narrative.ChapterIsLocked then return "gate " .. chapter() end
  return api.narrative.NextAvailableTaskId or ""
end

-- A win leads home once when the story can go on, and otherwise to the next level. The win's panel has no other way out.
function Match3EORNextLevel()
  local leadsHome
  if api.match3.CurrentlyActiveMatch3Level > api.match3.MaxMatch3Level then
    leadsHome = api.match3.CompetitionOver
  elseif affordable() and offered ~= nextInStory() then
    offered = nextInStory()
    leadsHome = true
  end
  if leadsHome then api.navigation.OpenHubScreen() else api.navigation.OpenNextMatch3Level() end
end
