/*
 * Picks a random mesh or scale each time the object is enabled, and a random animator value about
 * five times a second, beginning one second after the start.
 */
#include "presentation/effects/Randomisers.h"
#include "engine/animation/Animator.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

void Randomize_Mesh::Describe(TypeOf<Randomize_Mesh>& type) { type.Field("Meshes", &Randomize_Mesh::Meshes); }

void Randomize_Mesh::OnEnabled()
{
    // An empty list keeps the present mesh.
    if (!Meshes.empty())
        Find<MeshRenderer>()->Mesh = Shown::Here().Chance.Pick(Meshes);
}

void Randomize_Scale::Describe(TypeOf<Randomize_Scale>& type)
{
    type.Field("Maintain_AspectRatio", &Randomize_Scale::Maintain_AspectRatio);
    type.Field("Scale_Min", &Randomize_Scale::Scale_Min);
    type.Field("Scale_Max", &Randomize_Scale::Scale_Max);
    type.Field("Enable_X", &Randomize_Scale::Enable_X);
    type.Field("X_Scale_Min", &Randomize_Scale::X_Scale_Min);
    type.Field("X_Scale_Max", &Randomize_Scale::X_Scale_Max);
    type.Field("Enable_Y", &Randomize_Scale::Enable_Y);
    type.Field("Y_Scale_Min", &Randomize_Scale::Y_Scale_Min);
    type.Field("Y_Scale_Max", &Randomize_Scale::Y_Scale_Max);
    type.Field("Enable_Z", &Randomize_Scale::Enable_Z);
    type.Field("Z_Scale_Min", &Randomize_Scale::Z_Scale_Min);
    type.Field("Z_Scale_Max", &Randomize_Scale::Z_Scale_Max);
}

void Randomize_Scale::OnEnabled()
{
    // One draw serves all chosen axes, so they stay equal. An axis that is not chosen becomes 1,
    // whatever it was before: a draw of 3 without Enable_Y gives (3, 1, 3).
    const int shared = Maintain_AspectRatio ? Shown::Here().Chance.Int(Scale_Min, Scale_Max) : 0;
    auto draw = [&](bool isChosen, int least, int end) {
        return static_cast<float>(!isChosen ? 1 : Maintain_AspectRatio ? shared : Shown::Here().Chance.Int(least, end));
    };
    Vector3 scale;
    scale.X = draw(Enable_X, X_Scale_Min, X_Scale_Max);
    scale.Y = draw(Enable_Y, Y_Scale_Min, Y_Scale_Max);
    scale.Z = draw(Enable_Z, Z_Scale_Min, Z_Scale_Max);
    Self().SetLocalScale(scale);
}

void SetAnimatorRandomValue::OnStarted() { _timeForNextUpdate = Time().Now + 1; }

void SetAnimatorRandomValue::OnFrame()
{
    Animator* animator = Find<Animator>();
    // The time for the next update does not move while the animator is off, so once it has passed,
    // a new value follows in the first frame after the animator returns.
    if (!animator || !animator->IsActiveAndEnabled() || Time().Now <= _timeForNextUpdate)
        return;
    animator->SetFloat("RandomValue", Shown::Here().Chance.Value());
    _timeForNextUpdate = Time().Now + 0.2;
}

} // namespace tarnwick
