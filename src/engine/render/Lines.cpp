#include "engine/render/Lines.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

void LineRenderer::Describe(TypeOf<LineRenderer>& type)
{
    type.Field("Points", &LineRenderer::Points);
    type.Field("IsLocal", &LineRenderer::IsLocal);
    type.Field("StartWidth", &LineRenderer::StartWidth).Animatable();
    type.Field("EndWidth", &LineRenderer::EndWidth).Animatable();
    type.Field("StartColour", &LineRenderer::StartColour).Animatable();
    type.Field("EndColour", &LineRenderer::EndColour).Animatable();
    type.Field("Material", &LineRenderer::Material);
}

void LineRenderer::OnEnabled() { Enlist(Shown::Here().Lines, *this); }

void LineRenderer::OnDisabled() { Strike(Shown::Here().Lines, *this); }

void TrailRenderer::Describe(TypeOf<TrailRenderer>& type)
{
    type.Field("Lifetime", &TrailRenderer::Lifetime);
    type.Field("MinDistance", &TrailRenderer::MinDistance);
    type.Field("StartWidth", &TrailRenderer::StartWidth).Animatable();
    type.Field("EndWidth", &TrailRenderer::EndWidth).Animatable();
    type.Field("StartColour", &TrailRenderer::StartColour).Animatable();
    type.Field("EndColour", &TrailRenderer::EndColour).Animatable();
    type.Field("Emitting", &TrailRenderer::Emitting).Animatable();
    type.Field("Material", &TrailRenderer::Material);
}

void TrailRenderer::OnEnabled()
{
    Clear(); // a pooled arrow reappears elsewhere
    Enlist(Shown::Here().Trails, *this);
}

void TrailRenderer::OnDisabled() { Strike(Shown::Here().Trails, *this); }

void TrailRenderer::OnLateFrame()
{
    double now = Time().Now;
    while (!_points.empty() && _points.back().Born + Lifetime < now)
        _points.pop_back();
    if (!Emitting)
        return;
    Vector3 here = Self().Drawn().Origin;
    // The newest point moves with the object. Once it is far enough from the previous one, it stays behind, and a new
    // point follows the object.
    if (_points.size() >= 2 && Distance(_points[1].Position, here) < MinDistance)
        _points.front() = {here, now};
    else
        _points.push_front({here, now});
}

} // namespace tarnwick
