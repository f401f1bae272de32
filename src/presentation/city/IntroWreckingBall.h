#pragma once
#include "engine/audio/SoundSource.h"
#include "engine/physics/Contact.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Flies forward through all voxels in its way, and plays a sound when it hits its targets.
class IntroWreckingBall : public Component
{
public:
    void OnStarted() override;
    void OnFrame() override;
    void OnPhysicsStep() override;
    void OnContactBegin(const Contact& contact) override;

private:
    /// Keyed by the names of their clips.
    std::map<std::string, Ref<SoundSource>> _sounds;
    bool _explodePlayed = false;
    float _explodeTimer = 0;
};

} // namespace tarnwick
