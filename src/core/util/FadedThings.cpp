#include "core/util/FadedThings.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"

namespace tarnwick
{

namespace
{
/// Whatever hides a robot disappears faster than it comes back, per second.
constexpr float fadingOut = 15, fadingIn = 6;
constexpr float leastOpacity = 0.15f, secondsToStay = 0.4f;
constexpr const char* veiled = "_Veiled";

std::shared_ptr<Material> veilOf(const Material& usual)
{
    const std::shared_ptr<Material> veil = usual.Copy();
    veil->SetColour("_Color", usual.Colour(usual.Shader == "Voxel" ? "_Tint" : "_Color"));
    veil->SetNumber(veiled, 1);
    veil->Shader = "Unlit"; // the only shader that is certain to be ready
    veil->Blend = Material::Blending::Mixed;
    return veil;
}

std::vector<Ref<ParticleSystem>> flamesOn(const MeshRenderer& thing)
{
    std::vector<Ref<ParticleSystem>> flames;
    for (ParticleSystem* system : thing.Self().AllBelow<ParticleSystem>())
        if (system->FindAbove<MeshRenderer>() == &thing)
            flames.emplace_back(*system);
    return flames;
}
} // namespace

bool FadedThings::IsFaded(const Material& look) { return look.HasNumber(veiled); }

void FadedThings::Update(std::span<MeshRenderer* const> inTheWay, std::span<MeshRenderer* const> filling, float seconds)
{
    for (MeshRenderer* renderer : inTheWay)
    {
        const auto known = std::ranges::find(_things, renderer, [](const Thing& thing) { return thing.Who.Get(); });
        if (known != _things.end())
            known->Idle = 0;
        else if (renderer->Material && !IsFaded(*renderer->Material))
            _things.push_back({renderer, renderer->Material, veilOf(*renderer->Material), flamesOn(*renderer)});
    }
    std::erase_if(_things,
                  [&](Thing& thing)
                  {
                      MeshRenderer* renderer = thing.Who.Get();
                      if (!renderer)
                          return true;
                      thing.Idle += seconds;
                      const float least = std::ranges::find(filling, renderer) != filling.end() ? 0 : leastOpacity,
                                  more = thing.Opacity + fadingIn * seconds,
                                  fewer = std::max(thing.Opacity - fadingOut * seconds, std::min(least, more));
                      thing.Opacity = thing.Idle > secondsToStay ? more : fewer;
                      // What scrolls a texture changes its own copy of the transparent material.
                      if (renderer->Material && IsFaded(*renderer->Material))
                          thing.Veil = renderer->Material;
                      const bool hasNewLook = renderer->Material != thing.Usual && renderer->Material != thing.Veil;
                      if (thing.Opacity >= 1 || hasNewLook)
                      {
                          restore(thing);
                          return true;
                      }
                      Colour colour = thing.Veil->Colour("_Color");
                      colour.A = thing.Opacity;
                      thing.Veil->SetColour("_Color", colour);
                      renderer->Material = thing.Veil;
                      shrinkFlames(thing, thing.Opacity);
                      return false;
                  });
}

void FadedThings::AddTo(std::vector<MeshRenderer*>& things) const
{
    for (const Thing& thing : _things)
        if (MeshRenderer* renderer = thing.Who.Get())
            things.push_back(renderer);
}

void FadedThings::Restore()
{
    for (const Thing& thing : _things)
        restore(thing);
    _things.clear();
}

void FadedThings::shrinkFlames(const Thing& thing, float size)
{
    for (ParticleSystem* system : thing.Flames)
        if (system)
            system->DrawnSize = size;
}

/// Other code may have given the object a new material, or changed a copy of the transparent one.
void FadedThings::restore(const Thing& thing)
{
    shrinkFlames(thing, 1);
    if (MeshRenderer* renderer = thing.Who.Get(); renderer && renderer->Material && IsFaded(*renderer->Material))
        renderer->Material = thing.Usual;
}

} // namespace tarnwick
