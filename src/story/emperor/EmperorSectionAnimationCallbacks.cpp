/*
 * Forwards animation events: the two about the emperor's fall go to the arrival manager, and sound
 * names go to the menu sound player.
 */
#include "story/emperor/EmperorSectionAnimationCallbacks.h"
#include "story/emperor/EmperorArrivalManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void EmperorSectionAnimationCallbacks::Describe(TypeOf<EmperorSectionAnimationCallbacks>& type)
{
    using T = EmperorSectionAnimationCallbacks;
    type.Method("OnEmperorStartedFalling", &T::OnEmperorStartedFalling).ClipsMayCall();
    type.Method("OnEmperorLanded", &T::OnEmperorLanded).ClipsMayCall();
    type.Method("PlaySound", &T::PlaySound).ClipsMayCall();
}

void EmperorSectionAnimationCallbacks::OnEmperorStartedFalling()
{
    // The instance is used without a null check, so the arrival manager has to exist whenever a
    // clip raises this event.
    EmperorArrivalManager::Instance()->OnEmperorStartedFalling();
}

void EmperorSectionAnimationCallbacks::OnEmperorLanded() { EmperorArrivalManager::Instance()->OnEmperorLanded(); }

void EmperorSectionAnimationCallbacks::PlaySound(const std::string& sound) { PlayMenuSound(sound); }

} // namespace tarnwick
