#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class LineRenderer;

/// The string of a bow. As soon as there is an arrow it is drawn back, and the arrow with it; then it snaps back.
class BowString : public Component
{
public:
    /// Three points seen from the bow: the middle one moves.
    Ref<LineRenderer> Line;
    /// There while an arrow is on the string; stands where that is when the bow is fully drawn.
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
    /// 0 at rest, 1 when it is fully drawn.
    float _drawn = 0;
};

} // namespace tarnwick
