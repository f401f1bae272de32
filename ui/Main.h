#pragma once
#include "core/localization/TextsOfLastTime.h"
#include "engine/ui/Button.h"

namespace tarnwick
{

/// The loader scene: at a tap it loads the next scene in the background, and lets it in once the mobile layer is ready.
class Main : public Component
{
public:
    Ref<Button> Btn;
    /// Shown while the next scene loads; then the black one takes over.
    Ref<Object> LUI;
    Ref<Object> BlackUI;
    /// Template of the ad bridge, which is made once and outlives all scenes.
    Ref<Object> AdLib;

    static void Describe(TypeOf<Main>& type);
    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    /// What the start button does.
    void LoadData();

private:
    Routine loadMap();

    TextsOfLastTime _textOf;
};

} // namespace tarnwick
