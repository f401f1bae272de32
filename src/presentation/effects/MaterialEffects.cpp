/*
 * Writes scale, time, colour and deformation values into the material of the MeshRenderer on the
 * same object. Tex_Tile, Tex_TileY and DimNearCamera compare with earlier values first and leave
 * the material alone if nothing has changed, while the star map writes its time in every frame.
 * The PS4 adjustment runs once, at creation.
 */
#include "presentation/effects/MaterialEffects.h"
#include "core/foundation/GameVersionManager.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

void Tex_Tile::Describe(TypeOf<Tex_Tile>& type)
{
    type.Field("InitialScaleX", &Tex_Tile::InitialScaleX);
    type.Field("InitialScaleZ", &Tex_Tile::InitialScaleZ);
    type.Field("LockX", &Tex_Tile::LockX);
    type.Field("LockZ", &Tex_Tile::LockZ);
    type.Field("Z_is_Up", &Tex_Tile::Z_is_Up);
    type.Field("Flip_U_and_V_values", &Tex_Tile::Flip_U_and_V_values);
}

void Tex_Tile::OnFrame()
{
    const Vector3 scale = Self().LocalScale();
    if (std::exchange(_previousScale, scale) == scale)
        return;
    // A scale of 6 with an InitialScaleX of 2 repeats the texture 3 times; a locked axis stays at
    // 1.
    const float x = LockX ? 1 : scale.X / InitialScaleX, z = LockZ ? 1 : (Z_is_Up ? scale.Y : scale.Z) / InitialScaleZ;
    Find<MeshRenderer>()->OwnMaterial().SetTextureScale(Flip_U_and_V_values ? Vector2(z, x) : Vector2(x, z));
}

void Tex_TileY::Describe(TypeOf<Tex_TileY>& type)
{
    type.Field("InitialScaleX", &Tex_TileY::InitialScaleX);
    type.Field("InitialScaleZ", &Tex_TileY::InitialScaleZ);
    type.Field("ScaleObject", &Tex_TileY::ScaleObject);
}

void Tex_TileY::OnFrame()
{
    MeshRenderer& renderer = *Find<MeshRenderer>();
    const Vector3 scale = ScaleObject->LocalScale();
    if (scale == _lastLocalScale && renderer.Material == _lastMaterial)
        return;
    renderer.OwnMaterial().SetTextureScale({scale.X / InitialScaleX, scale.Z / InitialScaleZ});
    _lastLocalScale = scale;
    // Read after OwnMaterial, so that a material put in place by that call does not look like a
    // new one in the next frame.
    _lastMaterial = renderer.Material;
}

void TimeControllerSTARMAP::Describe(TypeOf<TimeControllerSTARMAP>& type)
{
    type.Field("CounterSpeed", &TimeControllerSTARMAP::CounterSpeed);
    type.Field("KeyFrameAnimation", &TimeControllerSTARMAP::KeyFrameAnimation);
    type.Field("Keyframe", &TimeControllerSTARMAP::Keyframe);
    type.Field("transitionSpeed", &TimeControllerSTARMAP::transitionSpeed);
}

void TimeControllerSTARMAP::zoom(float progress)
{
    Material& material = Find<MeshRenderer>()->OwnMaterial();
    material.SetNumber("_Scale", 1 + progress * transitionSpeed);
    material.SetNumber("_TransMod", transitionSpeed);
}

void TimeControllerSTARMAP::OnEnabled()
{
    _counter = 0;
    if (KeyFrameAnimation)
        zoom(0);
}

void TimeControllerSTARMAP::OnFrame()
{
    _counter += CounterSpeed;
    Find<MeshRenderer>()->OwnMaterial().SetNumber("_MaterialTime", _counter);
    // With the defaults, the zoom starts after about 1000 frames and lasts about 200, while the
    // scale grows from 1 to almost 21. It then stays there until OnEnabled resets it.
    if (KeyFrameAnimation && _counter > Keyframe && _counter < Keyframe + 1)
        zoom(_counter - Keyframe);
}

void DimNearCamera::OnLateFrame()
{
    const Camera* camera = Camera::Main();
    MeshRenderer& beam = *Find<MeshRenderer>();
    if (!camera || !beam.Mesh || !beam.Material)
        return;
    const Bounds box = beam.Mesh->Box();
    // In the object's own space its scale cancels out, and the nearest point of the beam is simply
    // the eye's height, limited to the mesh, on the y axis.
    const Vector3 eye = Self().ToWorld().Inverse().Point(camera->Position()),
                  nearest(0, std::clamp(eye.Y, box.Min.Y, box.Max.Y), 0);
    const float widthsAway = Distance(eye, nearest) / box.Size().X;
    // The beam is invisible up to 1 width away, half opaque at 1.5 and fully opaque from 2. This
    // replaces the alpha that the material had.
    const Colour before = beam.Material->Colour("_Color"), colour = before.WithAlpha(Clamp01(widthsAway - 1));
    if (colour.A != before.A)
        beam.OwnMaterial().SetColour("_Color", colour);
}

void PS4BodyCubeMaterialFix::OnCreated()
{
    if (!GameVersionManager::IsPS4Build() || GameVersionManager::IsEditorBuild())
        return;
    if (const auto& material = Find<MeshRenderer>()->Material; material && material->HasNumber("_deform"))
        material->SetNumber("_deform", material->Number("_deform") * 0.1f);
}

} // namespace tarnwick
