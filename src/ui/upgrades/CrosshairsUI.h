#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class FirstPersonMover;

/// Shows where the bow or the laser aims. It has the arrow's angle and width.
class CrosshairsUI : public Component
{
public:
    Ref<Object> Child;
    Ref<Object> LeftExtender, RightExtender;

    static void Describe(TypeOf<CrosshairsUI>& type);

    void SetCanBeVisible(bool visible);
    bool CanBeVisible() const { return _canBeVisible; }

    void OnCreated() override;
    void OnFrame() override;

private:
    void refreshVisibility();
    void onUpgradesRefreshed(FirstPersonMover* robot);

    bool _canBeVisible = false, _isVisible = false;
};

/// Enlarges its element on consoles, where the screen is far away or very small.
class CrosshairSizeOverride : public Component
{
public:
    float sizeOverride = 2.8f, sizeOverrideOtherConsoles = 1.5f;

    static void Describe(TypeOf<CrosshairSizeOverride>& type);
    void OnCreated() override;
};

} // namespace tarnwick
