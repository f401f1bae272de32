#pragma once
#include "core/foundation/Singleton.h"
#include <set>

namespace tarnwick
{

class Camera;
class FlareBatch;
class LensFlare;

/// A lens flare that a level has placed.
class FlareInstance : public Component
{
public:
    bool PreviewInEditor = false;
    /// On a child object.
    Ref<LensFlare> Flare;

    static void Describe(TypeOf<FlareInstance>& type);
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;

private:
    void refreshVisibility(const std::string& changedField);
};

/// Draws lens flares only for the camera that the player sees through. Does nothing until the first flare is placed.
class FlareManager : public Singleton<FlareManager>
{
public:
    /// Contains a FlareBatch.
    Ref<Object> FlareSetupTemplate;

    static void Describe(TypeOf<FlareManager>& type);
    void OnStarted() override;

    void OnInstanceEnabled(FlareInstance& flareInstance);
    void OnInstanceDisable(FlareInstance& flareInstance) { _flaresInScene.erase(flareInstance); }

private:
    void pointAt(Camera* camera);
    void pointAtMainCamera();

    Ref<Object> _flareSetup;
    Ref<FlareBatch> _flareBatch;
    std::set<Ref<FlareInstance>> _flaresInScene;
};

} // namespace tarnwick
