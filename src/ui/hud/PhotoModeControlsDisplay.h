#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// Lists the keys of photo mode.
class PhotoModeControlsDisplay : public GamePanel
{
public:
    static void Describe(TypeOf<PhotoModeControlsDisplay>& type);
    void SetVisibility(bool value) { Self().SetActive(value); }
    void OnCreated() override;
    void OnOpened() override { refresh(); }

private:
    void refresh();

    Ref<Label> _fly, _up, _roll;
};

} // namespace tarnwick
