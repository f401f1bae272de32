/*
 * Shows the workshop item now being played and refreshes it at each change event. With a camera,
 * refresh wakes the display and OnFrame puts it to sleep again; without one it stays awake.
 */
#include "ui/editor/PreviousAndNextWorkshopLevelDisplay.h"

#include "core/foundation/GlobalEventManager.h"
#include "editor/NowPlayingWorkshopManager.h"
#include "engine/render/Camera.h"
#include "ui/editor/WorkshopItemDetailsDisplay.h"

namespace tarnwick
{

void PreviousAndNextWorkshopLevelDisplay::Describe(TypeOf<PreviousAndNextWorkshopLevelDisplay>& type)
{
    type.Field("SingleDisplay", &PreviousAndNextWorkshopLevelDisplay::SingleDisplay);
    type.Field("DisplayCamera", &PreviousAndNextWorkshopLevelDisplay::DisplayCamera);
}

void PreviousAndNextWorkshopLevelDisplay::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::WorkshopNowPlayingChanged, this,
                                                     &PreviousAndNextWorkshopLevelDisplay::refresh);
    // Covers an item that was already playing before the listener was added.
    refresh();
}

void PreviousAndNextWorkshopLevelDisplay::refresh()
{
    SingleDisplay->ShowCurrentItemOrHide();
    if (!SingleDisplay->IsOpen() || !DisplayCamera)
        return;
    setAwake(true);
    // Unscaled time keeps running in slow motion or pause. A refresh at 10.0 sets 12.0, and a
    // second one at 11.0 extends it to 13.0.
    _disableTimer = Time().UnscaledNow + 2;
}

void PreviousAndNextWorkshopLevelDisplay::OnFrame()
{
    if (DisplayCamera && Time().UnscaledNow > _disableTimer)
        setAwake(false);
}

void PreviousAndNextWorkshopLevelDisplay::setAwake(bool isAwake)
{
    Self().SetActive(isAwake);
    DisplayCamera->Self().SetActive(isAwake);
}

} // namespace tarnwick
