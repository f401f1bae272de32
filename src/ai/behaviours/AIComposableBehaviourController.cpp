#include "ai/behaviours/AIComposableBehaviourController.h"
#include "ai/behaviours/AIBehaviour.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void AIComposableBehaviourController::Describe(TypeOf<AIComposableBehaviourController>& type)
{
    type.Base<AIController>();
    type.Field("DistanceToMoveTowardsOpponent", &AIComposableBehaviourController::DistanceToMoveTowardsOpponent);
    type.Field("ConstantTurnSpeed", &AIComposableBehaviourController::ConstantTurnSpeed);
    type.Field("NearTurnSpeed", &AIComposableBehaviourController::NearTurnSpeed);
    type.Field("AIBehaviourTemplates", &AIComposableBehaviourController::AIBehaviourTemplates);
}

void AIComposableBehaviourController::OnEnabled()
{
    AIController::OnEnabled();
    _firstPersonMover = Find<FirstPersonMover>();
    if (_aiBehaviours)
        return;
    _aiBehaviours.emplace();
    for (const Ref<AIBehaviour>& original : AIBehaviourTemplates)
    {
        AIBehaviour& behaviour = App::Current().World.Instantiate(*original, Placement(Self()));
        behaviour.Initialize(*this);
        _aiBehaviours->emplace_back(behaviour);
    }
}

void AIComposableBehaviourController::OnPhysicsStep()
{
    if (isTimeStandingStill() || !_character || !_character->IsAlive())
        return;
    refreshTargetCharacterOnOpposingTeam();
    if (!_targetOpponentCharacter)
        return;
    _character->SetJetPackKeyHeld(false);

    Character& opponent = *_targetOpponentCharacter;
    const float relativeRotationX = getTiltToOpponent();
    const float relativeRotationY = DeltaAngle(0, YawOf(Self().PointToLocal(opponent.Position())));
    const Vector3 positionDiff = opponent.Position() - Position();

    _disableTurningFromAIBehaviour = _disableMovementFromAIBehaviour = _disableWeaponsFromAIBehaviour = false;
    for (const Ref<AIBehaviour>& behaviour : *_aiBehaviours)
        addClaimsOf(*behaviour);
    for (const Ref<AIBehaviour>& behaviour : *_aiBehaviours)
    {
        behaviour->UpdateBehaviour(opponent, positionDiff, relativeRotationX, relativeRotationY);
        addClaimsOf(*behaviour);
    }
    if (!_disableTurningFromAIBehaviour)
        RotateTowardsTarget(0, relativeRotationY);
    if (!_disableMovementFromAIBehaviour)
        _character->SetVerticalMovement(positionDiff.Length() > DistanceToMoveTowardsOpponent ? 1 : 0);
}

float AIComposableBehaviourController::getTiltToOpponent() const
{
    const FirstPersonMover* other = _targetOpponentCharacter->As<FirstPersonMover>();
    const Object* ownHead = _firstPersonMover ? _firstPersonMover->GetHeadTransform() : nullptr;
    const Object* otherHead = other ? other->GetHeadTransform() : nullptr;
    const Vector3 aim = ownHead && otherHead ? otherHead->Position() - ownHead->Position()
                                             : _targetOpponentCharacter->GetPositionForAIToAimAt(false) -
                                                   _character->GetPositionForAIToAimAt(false);
    return DeltaAngle(_firstPersonMover ? _firstPersonMover->GetTotalTilt() : 0, PitchOf(aim));
}

void AIComposableBehaviourController::addClaimsOf(const AIBehaviour& behaviour)
{
    _disableTurningFromAIBehaviour |= behaviour.DisableOtherTurningThisFrame();
    _disableMovementFromAIBehaviour |= behaviour.DisableOtherMovementInputThisFrame();
    _disableWeaponsFromAIBehaviour |= behaviour.DisableOtherWeaponsFireThisFrame();
}

void AIComposableBehaviourController::RotateTowardsTarget(float relativeRotationX, float relativeRotationY)
{
    const auto looking = [&](float degrees, float near)
    { return std::abs(degrees) > near ? Sign(degrees) * ConstantTurnSpeed : degrees * NearTurnSpeed; };
    _character->SetHorizontalCursorMovement(looking(relativeRotationY, 20));
    _character->SetVerticalCursorMovement(-looking(relativeRotationX, 200));
}

} // namespace tarnwick
