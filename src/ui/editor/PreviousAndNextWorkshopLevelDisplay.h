#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Camera;
class WorkshopItemDetailsDisplay;

/// Shows whose level is being played. If it has a camera of its own, it is a picture for the arena's screens, and both
/// are active only for two real seconds after a change.
class PreviousAndNextWorkshopLevelDisplay : public Component
{
public:
    Ref<WorkshopItemDetailsDisplay> SingleDisplay;
    /// Optional.
    Ref<Camera> DisplayCamera;

    static void Describe(TypeOf<PreviousAndNextWorkshopLevelDisplay>& type);

    void OnStarted() override;
    void OnFrame() override;

private:
    void refresh();
    void setAwake(bool isAwake);

    double _disableTimer = 0;
};

} // namespace tarnwick
