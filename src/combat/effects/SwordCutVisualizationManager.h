#pragma once
#include "core/util/PooledTemplate.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

/// A tool for testers. While it is on, blades leave a line wherever a cut was calculated, both here and on the server.
/// Backspace removes the lines.
class SwordCutVisualizationManager : public TavrinGlobalEventListenerSingleton<SwordCutVisualizationManager>
{
public:
    /// The templates are lines that are one unit long, along z.
    PooledTemplate LocalSwordCutVisualizationPool, RemoteSwordCutVisualizationPool;

    static void Describe(TypeOf<SwordCutVisualizationManager>& type);

    void TurnOn();
    void TurnOff();
    bool IsSwordCutVisualizationEnabled() const { return _isEnabled; }
    /// A server draws nothing. It sends the cuts to its clients once there have been no new ones for a moment.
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
