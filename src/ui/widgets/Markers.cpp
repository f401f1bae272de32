#include "ui/widgets/Markers.h"

#include "engine/ui/Image.h"

namespace tarnwick
{

void ColorSelectionPanel::Describe(TypeOf<ColorSelectionPanel>& type)
{
    type.Field("ColorPalletteImage", &ColorSelectionPanel::ColorPalletteImage);
}

} // namespace tarnwick
