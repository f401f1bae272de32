#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BattleCruiserShields;
class Image;
class WorldAudioSource;

/// On both sides of the player's ship. Shows the power of its shields, and a warning while a missile is following it.
class BattleCruiserShieldUI : public Component
{
public:
    Ref<Image> RightFill, LeftFill;
    /// Shown and hidden together with the energy bar, so not visible in cutscenes.
    Ref<Object> Gauges;
    Ref<Object> MissileLockIndicator;

    static void Describe(TypeOf<BattleCruiserShieldUI>& type);

    void Initialize(BattleCruiserShields& ownerShields);
    void OnFrame() override;
    void OnDestroyed() override { stopBeeping(); }

private:
    void stopBeeping();

    Ref<BattleCruiserShields> _ownerShields;
    Ref<WorldAudioSource> _missileLockBeepingSource;
};

} // namespace tarnwick
