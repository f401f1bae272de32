#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class BaseBodyPart;
class MechBodyPart;

/// On a robot's head: it blows up when the robot dies, and so sparks whatever falls off it afterwards.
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
