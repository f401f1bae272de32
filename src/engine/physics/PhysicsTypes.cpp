#include "engine/physics/PhysicsTypes.h"
#include "engine/describe/TypeOf.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"

namespace tarnwick
{

void AddPhysicsTypes(Types& types)
{
    types.Add<BoxCollider, SphereCollider, CapsuleCollider, MeshCollider, CharacterCapsule, RigidBody>();
}

} // namespace tarnwick
