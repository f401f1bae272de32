#include "engine/animation/LegSolver.h"
#include "engine/animation/Animation.h"
#include "engine/world/App.h"

namespace tarnwick
{

void LegSolver::Describe(TypeOf<LegSolver>& type)
{
    type.Field("Target", &LegSolver::Target);
    type.Field("Bones", &LegSolver::Bones);
}

void LegSolver::OnEnabled()
{
    if (Animation* animation = App::Current().Find<Animation>())
        animation->Add(*this);
}

void LegSolver::OnDisabled()
{
    if (Animation* animation = App::Current().Find<Animation>())
        animation->Remove(*this);
}

void LegSolver::SetChain(std::vector<Ref<Object>> bones)
{
    // Bones that stay in the chain are already bent, so their original rotations are kept.
    std::vector<Quaternion> rest;
    for (const Ref<Object>& bone : bones)
    {
        size_t known = static_cast<size_t>(std::find(Bones.begin(), Bones.end(), bone) - Bones.begin());
        rest.push_back(known < _rest.size() ? _rest[known] : bone ? bone->LocalRotation() : Quaternion());
    }
    Bones = std::move(bones);
    _rest = std::move(rest);
}

void LegSolver::Solve()
{
    size_t count = Bones.size();
    if (!Target || count < 2 || std::any_of(Bones.begin(), Bones.end(), [](const Ref<Object>& bone) { return !bone; }))
        return;
    if (_rest.size() != count)
    {
        _rest.clear();
        for (const Ref<Object>& bone : Bones)
            _rest.push_back(bone->LocalRotation());
    }
    for (size_t i = 0; i < count; ++i)
        Bones[i]->SetLocalRotation(_rest[i]);

    // Everything is computed in the space of the hip's parent.
    const Object* body = Bones[0]->Parent();
    Matrix toBody = body ? body->ToWorld().Inverse() : Matrix();
    Quaternion bodyTurn = body ? body->Rotation() : Quaternion();
    Vector3 goal = toBody.Point(Target->Position()), hip = Bones[0]->LocalPosition();

    // First, the whole leg is turned sideways until foot and target are in the same vertical plane, so that bending
    // never twists it.
    Vector3 foot = (toBody.Point(Bones.back()->Position()) - hip).Flat(), way = (goal - hip).Flat();
    Quaternion sideways;
    if (foot.SquaredLength() > 0.000001f && way.SquaredLength() > 0.000001f)
        sideways = Quaternion::AroundAxis(DeltaAngle(YawOf(foot), YawOf(way)), Vector3::Up());
    std::vector<Vector3> joints(count);
    for (size_t i = 0; i < count; ++i)
        joints[i] = hip + sideways * (toBody.Point(Bones[i]->Position()) - hip);

    // Then the joints are pulled to the target and back to the hip alternately. Each keeps its distance to the next.
    std::vector<float> lengths(count - 1);
    float whole = 0;
    for (size_t i = 0; i + 1 < count; ++i)
        whole += lengths[i] = Distance(joints[i], joints[i + 1]);
    std::vector<Vector3> bent = joints;
    if (float far = Distance(hip, goal); far >= whole)
    {
        Vector3 straight = (goal - hip).Unit();
        for (size_t i = 1; i < count; ++i)
            bent[i] = bent[i - 1] + straight * lengths[i - 1];
    }
    else
        for (int round = 0; round < 16 && SquaredDistance(bent.back(), goal) > 0.00001f * whole * whole; ++round)
        {
            bent.back() = goal;
            for (size_t i = count - 1; i-- > 0;)
                bent[i] = bent[i + 1] + (bent[i] - bent[i + 1]).Unit() * lengths[i];
            bent[0] = hip;
            for (size_t i = 1; i < count; ++i)
                bent[i] = bent[i - 1] + (bent[i] - bent[i - 1]).Unit() * lengths[i - 1];
        }

    for (size_t i = 0; i + 1 < count; ++i)
        joints[i] = joints[i + 1] - joints[i]; // only the directions are needed from here on
    std::vector<Quaternion> turns(count);
    for (size_t i = 0; i + 1 < count; ++i)
        turns[i] = bodyTurn * Quaternion::FromTo(joints[i], bent[i + 1] - bent[i]) * sideways * bodyTurn.Inverse() *
                   Bones[i]->Rotation();
    for (size_t i = 0; i + 1 < count; ++i)
        Bones[i]->SetRotation(turns[i]);
}

} // namespace tarnwick
