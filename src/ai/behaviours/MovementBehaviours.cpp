#include "ai/behaviours/MovementBehaviours.h"
#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "ai/EscortSlotTracker.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void JumpOccasionallyBehaviour::Describe(TypeOf<JumpOccasionallyBehaviour>& type)
{
    type.Field("CooldownRange", &JumpOccasionallyBehaviour::CooldownRange);
}

void JumpOccasionallyBehaviour::UpdateBehaviour(Character&, const Vector3&, float, float)
{
    if (!_firstPersonMover || !_firstPersonMover->IsAttachedAndAlive())
        return;
    if (std::exchange(_isKeyDown, false))
        _character->SetJumpKeyDown(false);
    if (Time().Now <= _nextJump || _firstPersonMover->IsUsingAnyAbility())
        return;
    _character->SetJumpKeyDown(_isKeyDown = true);
    _nextJump = Time().Now + CooldownRange.GetRandomValue();
}

void StepAsideAfterBounceBehaviour::Describe(TypeOf<StepAsideAfterBounceBehaviour>& type)
{
    type.Field("Duration", &StepAsideAfterBounceBehaviour::Duration);
}

void StepAsideAfterBounceBehaviour::UpdateBehaviour(Character&, const Vector3&, float, float)
{
    if (!hasAliveCharacter())
        return;
    if (_firstPersonMover->GetCurrentAnimatorStateInfo().FullPath == "Base Layer.Bounce")
    {
        constexpr float step = 1;
        if (!_isSteppingAside)
        {
            if (Distance(_placeOfBounce, _character->Position()) < step)
                _side = -_side;
            _placeOfBounce = _character->Position();
        }
        _timeToStop = Time().Now + Duration;
    }
    const bool stepsAside = Time().Now < _timeToStop;
    if (std::exchange(_isSteppingAside, stepsAside) || stepsAside)
    {
        _character->SetHorizontalMovement(stepsAside ? _side : 0);
        _character->SetVerticalMovement(0);
    }
}

void AssignClosestAllyToFollowBehaviour::Describe(TypeOf<AssignClosestAllyToFollowBehaviour>& type)
{
    type.Field("FollowType", &AssignClosestAllyToFollowBehaviour::FollowType);
    type.Field("DontFollowType", &AssignClosestAllyToFollowBehaviour::DontFollowType);
}

void AssignClosestAllyToFollowBehaviour::UpdateBehaviour(Character&, const Vector3&, float, float)
{
    if (Time().Now - _lastQueryTime <= 0.5)
        return;
    _lastQueryTime = Time().Now;
    if (const Character* present = _controller->GetTargetAllyCharacter(); present && present->IsAttachedAndAlive())
        return;
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    // Robots that follow one another would never get to their opponent.
    Character* ally = everybody.GetClosestLivingAllyTo(*_character, FollowType, DontFollowType, true);
    if (!ally)
        ally = everybody.GetClosestLivingAllyTo(*_character, EnemyType::None, DontFollowType, true);
    if (!ally)
        return;
    ally->GetEscortSlotTracker().AddEscortingCharacter(*_character);
    _controller->SetTargetAllyCharacter(ally);
}

void CircleAroundAllyBehaviour::Describe(TypeOf<CircleAroundAllyBehaviour>& type)
{
    type.Field("FollowRadius", &CircleAroundAllyBehaviour::FollowRadius);
    type.Field("RotationSpeedRad", &CircleAroundAllyBehaviour::RotationSpeedRad);
    type.Field("DistanceToScaleVelocity", &CircleAroundAllyBehaviour::DistanceToScaleVelocity);
}

void CircleAroundAllyBehaviour::UpdateBehaviour(Character&, const Vector3&, float, float)
{
    Character* ally = _controller->GetTargetAllyCharacter();
    const EscortSlotTracker* escorts = ally && ally->IsAttachedAndAlive() ? &ally->GetEscortSlotTracker() : nullptr;
    const int slot = escorts ? escorts->GetEscortingCharacterIndex(*_character) : -1;
    _hasAlly = slot >= 0;
    if (!_hasAlly)
        return;
    _currentRotationAroundCharacter += RotationSpeedRad * Time().Step;
    const float angle = static_cast<float>(slot) * 2 * Pi / static_cast<float>(escorts->GetNumEscortCharacters()) +
                        _currentRotationAroundCharacter;
    const Vector3 place = ally->Position() + Vector3(std::cos(angle), 0, std::sin(angle)) * FollowRadius;
    const Vector3 way = Self().PointToLocal(place) * _character->Self().LocalScale().X;
    const float haste = way.Length() < DistanceToScaleVelocity ? way.Length() / DistanceToScaleVelocity : 1;
    const Vector3 stick = way.Flat().Unit() * haste;
    _character->SetHorizontalMovement(stick.X);
    _character->SetVerticalMovement(stick.Z);
}

} // namespace tarnwick
