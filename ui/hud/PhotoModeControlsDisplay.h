#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Lists the keys of photo mode.
class PhotoModeControlsDisplay : public GamePanel
{
public:
    void SetVisibility(bool value) { Self().SetActive(value); }
};

} // namespace tarnwick
