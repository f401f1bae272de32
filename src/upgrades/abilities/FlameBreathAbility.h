#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

/// Breathes fire for as long as the key is held and the energy lasts. The number of flames is derived from the ticks of
/// the session, so that all peers see the same number.
class FlameBreathAbility : public Ability
{
public:
    /// How many degrees the flames fly below the direction of the mouth.
    float ParticleRotationOffsetX = 0;
    /// Seconds that the robot inhales before the first flame.
    float TimeUntilProjectiles = 0.4f;

    static void Describe(TypeOf<FlameBreathAbility>& type);

    void Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner) override;
    void TryActivateAbility(int serverFrame) override;
    void OnStartedUsingAbility(int serverFrame) override;
    void OnStoppedUsingAbility() override;
    void ExecuteCommand(const FPMoveCommand& moveCommand) override;
    /// Shows the flames of other peers' robots, and ends when the robot dies.
    void OnFrame() override;

private:
    CharacterModel* modelOfOwner() const;
    void spawnProjectiles(int newServerFrame);
    void createParticle() const;

    Ref<const FlameBreathUpgrade> _flameBreathUpgrade;
    int _minServerFrameToStartProjectiles = 0;
    /// Until this tick it continues even if the key is released.
    int _minServerFrameBerforeStopping = 0;
    int _lastServerFrameCreatedProjectilesFor = -1;
    /// Ticks that have not produced a flame yet.
    int _serverFrameProjectileSum = 0;
};

} // namespace tarnwick
