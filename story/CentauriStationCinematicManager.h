#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Stages the station that the second chapter leads to.
class CentauriStationCinematicManager : public Singleton<CentauriStationCinematicManager>
{
public:
    void Initialize() { NotYet(); }
    void AnimateThroneTVIn() { NotYet(); }
    void RefreshAlphaCentauriVisibility() { NotYet(); }
};

} // namespace tarnwick
