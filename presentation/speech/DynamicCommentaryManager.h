#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Lets the commentators remark on what happens in the fight, into silence and once in a level.
class DynamicCommentaryManager : public Singleton<DynamicCommentaryManager>
{
public:
    void OnStarted() override;
    void OnDestroyed() override;

private:
    void onLevelSpawned() { _hasCommentedOnVozadizaraBeingImmuneToSawBlades = false; }
    void onEnvironmentBladeFailedToCut();

    bool _hasCommentedOnVozadizaraBeingImmuneToSawBlades = false;
};

} // namespace tarnwick
