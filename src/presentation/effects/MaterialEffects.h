#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Repeats the texture of its renderer when its object is stretched. It starts with the first change of the scale.
class Tex_Tile : public Component
{
public:
    /// The scale at which the texture appears once.
    float InitialScaleX = 1, InitialScaleZ = 1;
    /// If true, the texture is not repeated along that axis.
    bool LockX = false, LockZ = false;
    bool Z_is_Up = false, Flip_U_and_V_values = false;

    static void Describe(TypeOf<Tex_Tile>& type);
    void OnStarted() override { _previousScale = Self().LocalScale(); }
    void OnFrame() override;

private:
    Vector3 _previousScale;
};

/// The same, based on the scale of any object. It starts in the first frame, and applies again when the renderer gets
/// another material.
class Tex_TileY : public Component
{
public:
    float InitialScaleX = 1, InitialScaleZ = 1;
    Ref<Object> ScaleObject;

    static void Describe(TypeOf<Tex_TileY>& type);
    void OnFrame() override;

private:
    Vector3 _lastLocalScale;
    std::shared_ptr<Material> _lastMaterial;
};

/// Controls the time of a star map's material, and a zoom at one point of it.
class TimeControllerSTARMAP : public Component
{
public:
    /// Increase per frame.
    float CounterSpeed = 0.005f;
    bool KeyFrameAnimation = false;
    /// The zoom starts at this time and lasts for 1 unit.
    float Keyframe = 5, transitionSpeed = 20;

    static void Describe(TypeOf<TimeControllerSTARMAP>& type);
    void OnEnabled() override;
    void OnFrame() override;

private:
    void zoom(float progress);

    float _counter = 0;
};

/// Dims a beam of light while the main camera is near it. From inside, it would cover the whole picture. Its mesh
/// stands around the y axis.
class DimNearCamera : public Component
{
public:
    void OnLateFrame() override;
};

/// Reduces the "_deform" of its renderer's material on the one console where the effect is too strong.
class PS4BodyCubeMaterialFix : public Component
{
public:
    void OnCreated() override;
};

} // namespace tarnwick
