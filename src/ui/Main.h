#pragma once
#include "core/localization/TextsOfLastTime.h"
#include "engine/ui/Button.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

/// Runs the loader scene. A tap starts loading the next scene in the background; that scene begins once the mobile
/// layer is ready.
class Main : public Component, public PointerReceiver
{
public:
    Ref<Button> Btn;
    /// Shown while the next scene loads, until the black screen replaces it.
    Ref<Object> LUI;
    Ref<Object> BlackUI;
    /// Template of the ad bridge, which is created once and survives scene loads.
    Ref<Object> AdLib;

    static void Describe(TypeOf<Main>& type);
    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    /// For clicks beside the start button.
    void OnPointerClick(const PointerEvent&) override { LoadData(); }
    /// Called by the start button.
    void LoadData();

private:
    Routine loadMap();

    TextsOfLastTime _textOf;
};

} // namespace tarnwick
