#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class LineRenderer;

/// The string of a bow. It draws back as soon as there is an arrow, and pulls the arrow with it. Without an arrow it
/// snaps back.
class BowString : public Component
{
public:
    /// Three points relative to the bow. The middle one moves.
    Ref<LineRenderer> Line;
    /// Active while there is an arrow on the string. Place it where the arrow is when the bow is fully drawn.
    Ref<Object> ArrowHolder;
    float DrawLength = 0;
    /// Seconds.
    float DrawTime = 0.25f;

    static void Describe(TypeOf<BowString>& type);
    void OnCreated() override;
    void OnPhysicsStep() override;

private:
    void pull(float drawn);

    Vector3 _drawnHolder;
    float _restZ = 0;
    /// 0 at rest, 1 when fully drawn.
    float _drawn = 0;
};

} // namespace tarnwick
