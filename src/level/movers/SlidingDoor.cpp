#include "level/movers/SlidingDoor.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/animation/Animator.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "story/CutSceneManager.h"

namespace tarnwick
{

void SlidingDoor::Describe(TypeOf<SlidingDoor>& type)
{
    type.Field("OpenTriggers", &SlidingDoor::OpenTriggers).IncludeInLevelEditor();
    type.Field("PlayOpenSound", &SlidingDoor::PlayOpenSound).IncludeInLevelEditor();
    type.Field("PlayCloseSounds", &SlidingDoor::PlayCloseSounds).IncludeInLevelEditor();
    type.Field("DoorCollider", &SlidingDoor::DoorCollider);
    type.Method("TestOpen", &SlidingDoor::OpenDoor).IncludeInLevelEditor();
    type.Method("TestClose", &SlidingDoor::CloseDoor).IncludeInLevelEditor();
    type.Method("OpenDoor", &SlidingDoor::OpenDoor).CallFromAnimation();
    type.Method("CloseDoor", &SlidingDoor::CloseDoor).CallFromAnimation();
}

void SlidingDoor::OnEnabled()
{
    // The animator restarts when its section is shown again. The door would then look closed although it is open.
    if (_isOpen)
        Find<Animator>()->Play("Open", 1);
}

void SlidingDoor::set(bool isOpen)
{
    _isOpen = isOpen;
    DoorCollider->SetActive(!isOpen);
    if (TheSession().IsServer())
        tell(GlobalTargets::AllClients);
}

void SlidingDoor::OpenDoorWithAnimation(const std::string& animationName)
{
    if (_isOpen)
        return;
    set(true);
    Find<Animator>()->Play(animationName);
    if (PlayOpenSound)
        AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->DoorOpen, Position());
    CutSceneManager::Instance()->SetLastObjectOpenedFromTrigger(Self());
}

void SlidingDoor::CloseDoor()
{
    if (!_isOpen)
        return;
    set(false);
    Find<Animator>()->Play("Close");
    if (PlayCloseSounds)
        AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->DoorClose, Position());
}

void SlidingDoorCloser::Describe(TypeOf<SlidingDoorCloser>& type)
{
    type.Field("CloseTriggers", &SlidingDoorCloser::CloseTriggers).IncludeInLevelEditor();
}

void SlidingDoorQuickOpener::Describe(TypeOf<SlidingDoorQuickOpener>& type)
{
    type.Method("OpenQuickly", &SlidingDoorQuickOpener::OpenQuickly).CallFromAnimation();
}

} // namespace tarnwick
