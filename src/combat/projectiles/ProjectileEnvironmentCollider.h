#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Projectile;

/// The small volume that detects when a projectile hits the level.
class ProjectileEnvironmentCollider : public Component
{
public:
    Ref<tarnwick::Projectile> Projectile;

    static void Describe(TypeOf<ProjectileEnvironmentCollider>& type);
    void OnTriggerEnter(Collider& other) override;
};

} // namespace tarnwick
