#include "robot/walkers/SummonWalker.h"
#include "engine/physics/RigidBody.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

namespace
{
constexpr double secondsUpright = 1;
} // namespace

Vector3 SummonWalker::GetPositionForAIToAimAt(bool isRangedAttack) const
{
    const MechBodyPart* lamp = GetBodyPart(MechBodyPartType::PowerCrystal);
    if (!lamp)
        return Character::GetPositionForAIToAimAt(isRangedAttack);
    // Arrows hit slightly above the point that they are aimed at.
    return isRangedAttack ? (Position() + lamp->Position()) / 2 : lamp->Position();
}

void SummonWalker::Attached()
{
    Character::Attached();
    State()->Transform.Bind(&Self());
}

void SummonWalker::OnStarted()
{
    Character::OnStarted();
    After(secondsUpright,
          [this]
          {
              if (_rigidBody) // in the level editor it has none
                  _rigidBody->SetFrozen(_rigidBody->Frozen() & ~RigidBody::FreezesTurn);
          });
}

} // namespace tarnwick
