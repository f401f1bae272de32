#include "engine/ui/UiTypes.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Painter.h"
#include "engine/ui/PointerCalls.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/StackLayout.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"

namespace tarnwick
{

void AddUiTypes(Types&) {}

} // namespace tarnwick
