#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Repeats the picture of its renderer as its object is stretched, from the first change of the scale on.
class Tex_Tile : public Component
{
public:
    /// The scale that one repeat covers.
    float InitialScaleX = 1, InitialScaleZ = 1;
    /// Once along that axis, whatever the scale.
    bool LockX = false, LockZ = false;
    bool Z_is_Up = false, Flip_U_and_V_values = false;

    static void Describe(TypeOf<Tex_Tile>& type);
    void OnStarted() override { _previousScale = Self().LocalScale(); }
    void OnFrame() override;

private:
    Vector3 _previousScale;
};

/// The same by the scale of any object: from the first frame on, and again when the renderer gets another material.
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

/// Runs the clock of the material of a star map, and at one moment of it a zoom.
class TimeControllerSTARMAP : public Component
{
public:
    /// So much a frame.
    float CounterSpeed = 0.005f;
    bool KeyFrameAnimation = false;
    /// The zoom lasts from here for 1 on that clock.
    float Keyframe = 5, transitionSpeed = 20;

    static void Describe(TypeOf<TimeControllerSTARMAP>& type);
    void OnEnabled() override;
    void OnFrame() override;

private:
    void zoom(float progress);

    float _counter = 0;
};

/// Tames the "_deform" of its renderer's material on the one console that overdoes it.
class PS4BodyCubeMaterialFix : public Component
{
public:
    void OnCreated() override;
};

} // namespace tarnwick
