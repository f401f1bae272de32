#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class BaseBodyPart;
class MechBodyPart;

/// Sits on a robot's head and explodes when the robot dies. This also makes parts that fall off afterwards give off
/// sparks.
class CreateParticlesOnDeath : public Component
{
public:
    Ref<Object> ParticleLocation;

    static void Describe(TypeOf<CreateParticlesOnDeath>& type);
    void OnStarted() override;

private:
    void explode();
    void createSparksOn(MechBodyPart* bodyPart);
    void onDamaged(std::span<const Ref<BaseBodyPart>> severed);
    Routine sparkLater(std::vector<Ref<BaseBodyPart>> severed);

    bool _hasExploded = false;
    Ref<MechBodyPart> _bodyPart;
};

} // namespace tarnwick
