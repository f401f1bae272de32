#pragma once
#include "core/util/PooledTemplate.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

/// For testers: while it is on, each blade leaves a line wherever a cut was computed, here and on the server.
/// Backspace clears them away.
class SwordCutVisualizationManager : public TavrinGlobalEventListenerSingleton<SwordCutVisualizationManager>
{
public:
    /// Of lines that reach one unit forwards.
    PooledTemplate LocalSwordCutVisualizationPool, RemoteSwordCutVisualizationPool;

    static void Describe(TypeOf<SwordCutVisualizationManager>& type);

    void TurnOn();
    void TurnOff();
    bool IsSwordCutVisualizationEnabled() const { return _isEnabled; }
    /// A server draws nothing: it tells its clients, once the blades have come to rest.
    void RegisterSwordCut(const Vector3& fromPoint, const Vector3& toPoint);

    using GlobalEventListener::OnEvent;
    void OnEvent(SwordVisualizationEvent& event) override;
    void OnFrame() override;

private:
    void clearLines();
    void sendSomeCuts();

    std::vector<Vector3> _remoteCutStartPoints, _remoteCutEndPoints;
    double _lastEventSendTime = -1;
    bool _isEnabled = false;
};

} // namespace tarnwick
