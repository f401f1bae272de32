#include "presentation/speech/DynamicCommentaryManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "presentation/speech/SpeechAudioManager.h"

namespace tarnwick
{

void DynamicCommentaryManager::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &DynamicCommentaryManager::onLevelSpawned);
    events.AddEventListener(GlobalEvents::EnvironmentBladeFailedToCut, this,
                            &DynamicCommentaryManager::onEnvironmentBladeFailedToCut);
}

void DynamicCommentaryManager::onEnvironmentBladeFailedToCut()
{
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    if (speech.IsAnyoneSpeaking() || std::exchange(_hasCommentedOnVozadizaraBeingImmuneToSawBlades, true))
        return;
    speech.PlaySequence("VozadizaraIsImmuneToSawblades", true, 0);
}

} // namespace tarnwick
