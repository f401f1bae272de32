#include "story/StoryModeMusicMonitor.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "story/CutSceneManager.h"

namespace tarnwick
{

void StoryModeMusicMonitor::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::AIControllerEnabled, this,
                                                     &StoryModeMusicMonitor::onAIControllerEnabled);
}

void StoryModeMusicMonitor::onAIControllerEnabled()
{
    // An ally that wakes up does not start a fight, and must not change the music.
    if (GameModeManager::UseChapter3CombatMusic() && !CutSceneManager::Instance()->IsInCutscene() &&
        CharacterTracker::Instance()->HasLivingEnabledAIAwareEnemies())
        PlayChapter3NonElevatorMusic();
}

void StoryModeMusicMonitor::PlayChapter3NonElevatorMusic()
{
    AudioManager& audio = *AudioManager::Instance();
    if (CharacterTracker::Instance()->HasLivingEnabledAIAwareEnemies())
        audio.PlayCombatMusic();
    else
        audio.PlayMusicClip(AudioLibrary::Instance()->Chapter3NonCombatMusic);
}

} // namespace tarnwick
