#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Makes the commentators remark on events in the fight. They do so only while nobody speaks, and only once per level.
class DynamicCommentaryManager : public Singleton<DynamicCommentaryManager>
{
public:
    void OnStarted() override;

private:
    void onLevelSpawned() { _hasCommentedOnVozadizaraBeingImmuneToSawBlades = false; }
    void onEnvironmentBladeFailedToCut();

    bool _hasCommentedOnVozadizaraBeingImmuneToSawBlades = false;
};

} // namespace tarnwick
