#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Camera;
class Label;

/// The card that tells who is in the player's robot, for screens to show. A camera draws it once after each change;
/// half a second later its parent is switched off, and only the picture stays.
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
