#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Image;

// Components that only say what an element is.

/// A drop-down whose list must not outstay its fading in a pause. Lists fade in real time and remove themselves, so
/// nothing is left to do.
class DropDownPausedFixer : public Component
{
};

/// Settings that lie side by side; the focus finds its way among them by their places.
class SettingsGridGroup : public Component
{
};

class CameModeSelectScreen : public Component
{
};

/// Holds a picture of colours to choose from.
class ColorSelectionPanel : public Component
{
public:
    Ref<Image> ColorPalletteImage;

    static void Describe(TypeOf<ColorSelectionPanel>& type);
};

} // namespace tarnwick
