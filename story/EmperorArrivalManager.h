#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Stages the emperor: his ship, his arrival and his speeches.
class EmperorArrivalManager : public Singleton<EmperorArrivalManager>
{
public:
    void Initialize() { NotYet(); }
    void SetBattleCruiserVisible(bool /*visible*/) { NotYet(); }
    void PlayGenericSpeechSequence() { NotYet(); }
    void StopGenericSpeechSequence() { NotYet(); }
};

} // namespace tarnwick
