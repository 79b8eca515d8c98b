-- What the other scripts ask about the player. Scripts keep no progress of their own: every rule reads the player's record, so the game
-- may be closed at any moment.

-- The next level to play.
function level() return api.userData.Match3Level end

function chapter() return api.userData.NarrativeChapter end

-- Tasks are counted as the stories' files are: done(0, 2) asks for the scene 0-2.
function done(chapterNumber, task) return api.narrative.HasCompletedTask(chapterNumber, task - 1) end

-- These two last for one run of the game, and see to it that a return home brings one popup at most.
afterScene = false -- the player comes from a scene, which may have brought a rank
gaveDaily = false  -- this return brought the daily reward

function calm() return not afterScene and not gaveDaily end
