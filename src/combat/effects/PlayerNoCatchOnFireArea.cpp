/*
 * Keeps a list of the existing areas, which others read through Areas. An area enters it on
 * creation and leaves it on destruction, whether or not it is enabled in between.
 */
#include "combat/effects/PlayerNoCatchOnFireArea.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
std::vector<Ref<PlayerNoCatchOnFireArea>>& noCatchAreas()
{
    struct Listed
    {
        std::vector<Ref<PlayerNoCatchOnFireArea>> Areas;
    };
    // The list belongs to the current App, and the local struct gives it a type of its own there.
    return App::Current().Kept<Listed>().Areas;
}
} // namespace

const std::vector<Ref<PlayerNoCatchOnFireArea>>& PlayerNoCatchOnFireArea::Areas() { return noCatchAreas(); }

void PlayerNoCatchOnFireArea::OnCreated()
{
    Self().SetLayer(App::Current().Layers.Of("IgnoreDuringTwitchSpawnRaycast"));
    noCatchAreas().emplace_back(*this);
}

void PlayerNoCatchOnFireArea::OnDestroyed() { std::erase(noCatchAreas(), this); }

} // namespace tarnwick
