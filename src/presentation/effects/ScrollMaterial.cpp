#include "presentation/effects/ScrollMaterial.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"

namespace tarnwick
{

void ScrollMaterial::Describe(TypeOf<ScrollMaterial>& type) { type.Field("ScrollSpeed", &ScrollMaterial::ScrollSpeed); }

void ScrollMaterial::OnFrame()
{
    _offset += ScrollSpeed * (_speedMultiplier * Time().Delta);
    _offset = {std::fmod(_offset.X, 1.0f), std::fmod(_offset.Y, 1.0f)}; // large offsets would cause stutter
    Find<MeshRenderer>()->OwnMaterial().SetTextureOffset(_offset);
}

} // namespace tarnwick
