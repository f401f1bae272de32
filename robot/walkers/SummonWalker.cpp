#include "robot/walkers/SummonWalker.h"
#include "engine/physics/RigidBody.h"

namespace tarnwick
{

namespace
{
constexpr double secondsUpright = 1;
} // namespace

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
              if (_rigidBody) // the one that the level editor shows has none
                  _rigidBody->SetFrozen(_rigidBody->Frozen() & ~RigidBody::FreezesTurn);
          });
}

} // namespace tarnwick
