/*
 * Moves the ball forward each frame, sets off its Exploder at short intervals in the physics step,
 * and reacts once to touching a target.
 */
#include "presentation/city/IntroWreckingBall.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "voxel/Exploder.h"

namespace tarnwick
{

void IntroWreckingBall::OnStarted()
{
    for (Component* component : Self().Components())
        if (auto* source = dynamic_cast<SoundSource*>(component); source && source->Clip)
            _sounds[std::filesystem::path(source->Clip->Path).filename().string()] = source;
}

void IntroWreckingBall::OnFrame()
{
    constexpr float speed = 25;
    Self().SetPosition(Position() + Self().Rotation() * Self().Forward() * speed * Time().Delta);
}

void IntroWreckingBall::OnPhysicsStep()
{
    constexpr float wait = 0.05f;
    _explodeTimer += Time().Step;
    // With steps of 0.02 seconds, the timer reaches 0.06 on the third step, so every third step
    // explodes.
    if (_explodeTimer < wait)
        return;
    _explodeTimer = 0;
    Find<Exploder>()->Explode();
}

void IntroWreckingBall::OnContactBegin(const Contact& contact)
{
    // The names are compared at the top of the hierarchy, so touching any child of a target
    // counts.
    const Object* root = &contact.Other.Self();
    while (root->Parent())
        root = root->Parent();
    if (_explodePlayed || (root->Name != "Island1" && root->Name != "Logo"))
        return;
    _explodePlayed = true;
    if (const auto sound = _sounds.find("explosion"); sound != _sounds.end())
        sound->second->Play();
    Find<RigidBody>()->Sleep();
}

} // namespace tarnwick
