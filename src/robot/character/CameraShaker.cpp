/*
 * Moves its own object at random around its parent in each frame of a shake and resets the pose at
 * the end; when enabled, it also colours the glow and switches it off for a moment.
 */
#include "robot/character/CameraShaker.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/Singleton.h"
#include "engine/render/Effects.h"

namespace tarnwick
{

void CameraShaker::ShakeCamera(float amount, float duration)
{
    // A new shake replaces a running one instead of adding to it.
    _temporaryShakeAmount = amount;
    _temporaryShakeDuration = duration;
    _temporaryShakeStartTime = Time().RealNow();
}

void CameraShaker::OnEnabled()
{
    Ref<Glow> glow = Find<Glow>();
    if (!glow)
        return;
    const HumanFactsManager& humans = *HumanFactsManager::Instance();
    if (const HumanFactSet* human = humans.GetCurrentHumanFacts())
        glow->Multiplier = humans.GetTextColorForColor(humans.GetFavColor(human->FavouriteColorIndex));
    glow->SetEnabled(false);
    After(2,
          [glow]
          {
              if (glow)
                  glow->SetEnabled(true);
          });
}

void CameraShaker::OnFrame()
{
    if (_temporaryShakeStartTime < 0)
        return;
    const double elapsed = Time().RealNow() - _temporaryShakeStartTime;
    // An amount of 0.4 over 2 seconds has faded to 0.3 after 0.5 seconds: up to 0.3 units and 1.5
    // degrees each way. A duration of 0 ends at the next frame.
    const float amount = _temporaryShakeAmount * static_cast<float>(1 - elapsed / _temporaryShakeDuration);
    if (elapsed < _temporaryShakeDuration && amount > 0)
    {
        auto any = [](float most) { return Chance().Float(-most, most); };
        Self().SetLocalPosition({any(amount), any(amount), 0});
        Self().SetLocalEuler({any(5 * amount), any(5 * amount), any(5 * amount)});
        return;
    }
    Self().SetLocalPose({}, {});
    _temporaryShakeStartTime = -1;
}

} // namespace tarnwick
