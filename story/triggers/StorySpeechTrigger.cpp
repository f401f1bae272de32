#include "story/triggers/StorySpeechTrigger.h"
#include "core/util/CacheManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "level/triggers/IgnoreAsPlayerTrigger.h"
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
    if (CacheManager::GetIgnoreAsPlayerTrigger(other.Self()) || !other.Body() || Self().IsDoomed())
        return;
    const FirstPersonMover* robot = CacheManager::GetFirstPersonMover(other.Body()->Self());
    if (!robot || !robot->IsAlivePlayer())
        return;
    SpeechAudioManager::Instance()->PlaySequence(SpeechID, false, 0.5f);
    Self().Destroy();
}

} // namespace tarnwick
