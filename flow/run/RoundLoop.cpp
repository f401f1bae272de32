#include "flow/run/RoundLoop.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

void RoundLoop::setStarted(bool value) { _hasRoundStarted = value; }
void RoundLoop::StartCombat() { setStarted(true); }
void RoundLoop::Listen() { NotYet(); }
bool RoundLoop::IsLost() const
{
    NotYet();
    return {};
}
void RoundLoop::Abandon() { NotYet(); }
void RoundLoop::RefreshIsLevelWon() { NotYet(); }
void RoundLoop::OnAllPlayersInStandingLift() { NotYet(); }
void RoundLoop::OnAnyoneInStandingLift() { NotYet(); }
void RoundLoop::OnLiftArrived() { NotYet(); }
void RoundLoop::FollowServerStarted(bool) { NotYet(); }
void RoundLoop::FollowServerWon(bool) { NotYet(); }

} // namespace tarnwick
