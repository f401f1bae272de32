#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Label;
class Slider;

/// How many robots a fight of the streamer's mode has: in the first tier, and in each further one.
class TwitchEnemiesPerRoundSlider : public Component
{
public:
    Ref<Slider> StartEnemiesSlider, EnemiesPerRoundSlider;
    /// From the first tier to the last.
    Ref<Label> TierLabel;
    /// What the sliders are set to; may be missing.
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
