#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// What the keys do in photo mode.
class PhotoModeControlsDisplay : public GamePanel
{
public:
    void SetVisibility(bool value) { Self().SetActive(value); }
};

} // namespace tarnwick
