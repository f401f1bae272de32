#pragma once
#include "core/foundation/GlobalEventManager.h"
#include "engine/describe/TypeOf.h"
#include <optional>

namespace tarnwick
{

/// The energy of a robot. Everything beyond walking and striking costs energy. It refills by itself.
class EnergySource : public Component
{
public:
    /// Per second.
    float FillRate = 0;
    /// If true, nothing costs any energy.
    bool HasInfiniteEnergy = false;

    static void Describe(TypeOf<EnergySource>& type)
    {
        type.Field("FillRate", &EnergySource::FillRate);
        type.Field("HasInfiniteEnergy", &EnergySource::HasInfiniteEnergy);
    }

    bool CanConsume(float energyLevel) const { return HasInfiniteEnergy || energyLevel <= _currentLevel; }
    /// Check CanConsume first.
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
    /// Changing the maximum also refills the energy.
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
    /// Replaces the usual fill rate, until it is called with an empty value.
    void SetFillRateOverride(std::optional<float> value) { _fillRateOverride = value; }

private:
    float _maxEnergy = 1;
    float _currentLevel = 1;
    float _fillRateMultiplier = 1;
    std::optional<float> _fillRateOverride;
};

} // namespace tarnwick
