#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Label;
class Slider;

/// The number of robots per fight in streamer mode: how many there are in the first tier, and how many each further
/// tier adds.
class TwitchEnemiesPerRoundSlider : public Component
{
public:
    Ref<Slider> StartEnemiesSlider, EnemiesPerRoundSlider;
    /// Lists the numbers from the first tier to the last.
    Ref<Label> TierLabel;
    /// The values of the sliders. Optional.
    Ref<Label> StartLabel, PerTierLabel;

    static void Describe(TypeOf<TwitchEnemiesPerRoundSlider>& type);

    void Initialize();
    void OnStartEnemiesSliderChanged();
    void OnPerTierSliderChanged();

private:
    void refreshLabel();

    bool _isInitializing = false;
};

} // namespace tarnwick
