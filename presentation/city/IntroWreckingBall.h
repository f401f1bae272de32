#pragma once
#include "engine/audio/SoundSource.h"
#include "engine/physics/Contact.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Flies ahead through all voxels in its way, and is heard when it strikes what it is meant for.
class IntroWreckingBall : public Component
{
public:
    void OnStarted() override;
    void OnFrame() override;
    void OnPhysicsStep() override;
    void OnContactBegin(const Contact& contact) override;

private:
    /// By the names of their clips.
    std::map<std::string, Ref<SoundSource>> _sounds;
    bool _explodePlayed = false;
    float _explodeTimer = 0;
};

} // namespace tarnwick
