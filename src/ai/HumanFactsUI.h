#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Camera;
class Label;

/// A card with details about the human in the player's robot, which screens in the world display. A camera renders it
/// once after each change. Half a second later its parent is deactivated, and only the rendered picture remains.
class HumanFactsUI : public Component
{
public:
    Ref<Label> NextHumanLabel, NameLabel, OccupationLabel, AgeLabel, FavColorLabel;
    Ref<Camera> cam;

    static void Describe(TypeOf<HumanFactsUI>& type);
    void OnCreated() override;
    void OnFrame() override;

private:
    void refresh();

    /// In unscaled time.
    double timeToDisable = 0;
};

} // namespace tarnwick
