#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Covers the screen while a level is built.
class LoadingScreen : public GamePanel
{
public:
    void Show() { Self().SetActive(true); }
};

} // namespace tarnwick
