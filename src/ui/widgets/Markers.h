#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Image;

// Components that only mark what an element is.

/// Marks a drop-down whose list must also fade out while the game is paused. There is nothing left to do, because lists
/// fade in real time and remove themselves.
class DropDownPausedFixer : public Component
{
};

/// A group of settings arranged in a grid. The focus moves between them by position.
class SettingsGridGroup : public Component
{
};

class CameModeSelectScreen : public Component
{
};

/// Holds a palette of colours to choose from.
class ColorSelectionPanel : public Component
{
public:
    Ref<Image> ColorPalletteImage;

    static void Describe(TypeOf<ColorSelectionPanel>& type);
};

} // namespace tarnwick
