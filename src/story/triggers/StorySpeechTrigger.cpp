#include "story/triggers/StorySpeechTrigger.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "level/triggers/WhoEntered.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void StorySpeechTrigger::Describe(TypeOf<StorySpeechTrigger>& type)
{
    type.Field("SpeechID", &StorySpeechTrigger::SpeechID).IncludeInLevelEditor({.DisableValidation = true});
}

void StorySpeechTrigger::OnCreated()
{
    if (!GameModeManager::IsInLevelEditor())
        Find<MeshRenderer>()->SetEnabled(false);
}

void StorySpeechTrigger::OnTriggerEnter(Collider& other)
{
    const FirstPersonMover* robot = HumanoidOf(other);
    if (!robot || !robot->IsAlivePlayer() || Self().IsDoomed())
        return;
    SpeechAudioManager::Instance()->PlaySequence(SpeechID, false, 0.5f);
    Self().Destroy();
}

} // namespace tarnwick
