#include "combat/effects/SwordCutVisualizationManager.h"
#include "combat/PeerRole.h"
#include "engine/input/Input.h"
#include "net/schema/MeleeEvents.h"

namespace tarnwick
{

namespace
{
void drawCutLine(PooledTemplate& pool, const Vector3& from, const Vector3& to)
{
    Object& line = *pool.InstantiateNewObject();
    line.SetPose(from, Quaternion::Look(to - from));
    line.SetLocalScale({1, 1, Distance(from, to)});
}

std::shared_ptr<Vector3ListToken> takeFirstPoints(std::vector<Vector3>& points)
{
    constexpr ptrdiff_t mostInOneEvent = 10;
    const auto end = points.begin() + std::min(mostInOneEvent, std::ssize(points));
    auto token = std::make_shared<Vector3ListToken>(std::vector<Vector3>(points.begin(), end));
    points.erase(points.begin(), end);
    return token;
}
} // namespace

void SwordCutVisualizationManager::Describe(TypeOf<SwordCutVisualizationManager>& type)
{
    type.Field("LocalSwordCutVisualizationPool", &SwordCutVisualizationManager::LocalSwordCutVisualizationPool);
    type.Field("RemoteSwordCutVisualizationPool", &SwordCutVisualizationManager::RemoteSwordCutVisualizationPool);
}

void SwordCutVisualizationManager::TurnOn()
{
    _isEnabled = true;
    _remoteCutStartPoints.clear();
    _remoteCutEndPoints.clear();
    _lastEventSendTime = -1;
}

void SwordCutVisualizationManager::TurnOff()
{
    _isEnabled = false;
    clearLines();
}

void SwordCutVisualizationManager::clearLines()
{
    LocalSwordCutVisualizationPool.DestroyAllObjects();
    RemoteSwordCutVisualizationPool.DestroyAllObjects();
}

void SwordCutVisualizationManager::RegisterSwordCut(const Vector3& fromPoint, const Vector3& toPoint)
{
    if (CurrentPeerRole() != PeerRole::Server)
        return drawCutLine(LocalSwordCutVisualizationPool, fromPoint, toPoint);
    _remoteCutStartPoints.push_back(fromPoint);
    _remoteCutEndPoints.push_back(toPoint);
    _lastEventSendTime = Time().Now;
}

void SwordCutVisualizationManager::OnFrame()
{
    constexpr double betweenEvents = 0.66;
    if (App::Current().Get<Input>().WentDown(Key::Backspace))
        clearLines();
    if (_isEnabled && Time().Now - _lastEventSendTime > betweenEvents && !_remoteCutEndPoints.empty() &&
        CurrentPeerRole() == PeerRole::Server)
        sendSomeCuts();
}

void SwordCutVisualizationManager::sendSomeCuts()
{
    auto event = SwordVisualizationEvent::Create(GlobalTargets::AllClients, Reliability::Unreliable);
    event->FromPoints = takeFirstPoints(_remoteCutStartPoints);
    event->ToPoints = takeFirstPoints(_remoteCutEndPoints);
    event->Send();
    _lastEventSendTime = Time().Now;
}

void SwordCutVisualizationManager::OnEvent(SwordVisualizationEvent& event)
{
    const auto from = event.FromPoints.Get(), to = event.ToPoints.Get();
    if (!_isEnabled || !from || !to)
        return;
    for (size_t i = 0; i < std::min(from->VectorList.size(), to->VectorList.size()); ++i)
        drawCutLine(RemoteSwordCutVisualizationPool, from->VectorList[i], to->VectorList[i]);
}

} // namespace tarnwick
