#pragma once
#include "core/foundation/GlobalEventManager.h"
#include "engine/describe/TypeOf.h"
#include <optional>

namespace tarnwick
{

/// The energy of a robot: what it can do beyond walking and striking costs some. It fills up by itself.
class EnergySource : public Component
{
public:
    /// A second.
    float FillRate = 0;
    /// Everything is free.
    bool HasInfiniteEnergy = false;

    static void Describe(TypeOf<EnergySource>& type)
    {
        type.Field("FillRate", &EnergySource::FillRate);
        type.Field("HasInfiniteEnergy", &EnergySource::HasInfiniteEnergy);
    }

    bool CanConsume(float energyLevel) const { return HasInfiniteEnergy || energyLevel <= _currentLevel; }
    /// Ask CanConsume first.
    void Consume(float energyAmount)
    {
        if (!HasInfiniteEnergy)
            _currentLevel -= energyAmount;
    }
    void Credit(float energyAmount) { _currentLevel = std::min(_maxEnergy, _currentLevel + energyAmount); }
    void SimulateFillUpOverTime(float deltaTime)
    {
        Credit(_fillRateOverride.value_or(FillRate * _fillRateMultiplier) * deltaTime);
    }

    float GetMaxEnergy() const { return _maxEnergy; }
    /// Another maximum also fills it up.
    void SetMaxEnergy(float value)
    {
        if (value != _maxEnergy)
            _currentLevel = value;
        _maxEnergy = value;
        DispatchEvent(GlobalEvents::MaxEnergyChanged);
    }
    float GetCurrentEnergy() const { return _currentLevel; }
    void SetCurrentEnergy(float energyLevel) { _currentLevel = energyLevel; }
    void SetFillRateMultiplier(float value) { _fillRateMultiplier = value; }
    /// In place of the usual rate; none ends it.
    void SetFillRateOverride(std::optional<float> value) { _fillRateOverride = value; }

private:
    float _maxEnergy = 1;
    float _currentLevel = 1;
    float _fillRateMultiplier = 1;
    std::optional<float> _fillRateOverride;
};

} // namespace tarnwick
