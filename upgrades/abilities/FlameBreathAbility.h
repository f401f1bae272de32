#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

/// Fire out of the mouth, for as long as the key is held and the energy lasts. Flames are counted in ticks of the
/// session, so that all peers see as many.
class FlameBreathAbility : public Ability
{
public:
    /// Degrees by which the flames fly lower than the mouth points.
    float ParticleRotationOffsetX = 0;
    /// Seconds in which it draws breath.
    float TimeUntilProjectiles = 0.4f;

    static void Describe(TypeOf<FlameBreathAbility>& type);

    void Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner) override;
    void TryActivateAbility(int serverFrame) override;
    void OnStartedUsingAbility(int serverFrame) override;
    void OnStoppedUsingAbility() override;
    void ExecuteCommand(const FPMoveCommand& moveCommand) override;
    /// Shows what the robots of others breathe.
    void OnFrame() override;

private:
    CharacterModel* modelOfOwner() const;
    void spawnProjectiles(int newServerFrame);
    void createParticle() const;

    Ref<const FlameBreathUpgrade> _flameBreathUpgrade;
    int _minServerFrameToStartProjectiles = 0;
    /// Until then it goes on, also without the key.
    int _minServerFrameBerforeStopping = 0;
    int _lastServerFrameCreatedProjectilesFor = -1;
    /// Ticks that no flame has come of yet.
    int _serverFrameProjectileSum = 0;
};

} // namespace tarnwick
