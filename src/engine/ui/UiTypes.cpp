/*
 * Makes the interface known to the engine: AddUiTypes registers the component types, and
 * AddUiLoaders ties file endings to the functions that load fonts and sprites.
 */
#include "engine/ui/UiTypes.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/ColourPicker.h"
#include "engine/ui/Cover.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Font.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/PointerCalls.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/StackLayout.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Transition.h"

namespace tarnwick
{

void AddUiTypes(Types& types)
{
    // The types are template arguments, so a new component needs both its header above and an
    // entry in one of these calls.
    types.Add<Rectangle, Canvas, CanvasGroup, ClipArea, LayoutSize, SizeFitter, StackLayout, GridLayout>();
    types.Add<Label, Image, Cover, Transition>();
    types.Add<Button, Toggle, Slider, Scrollbar, ScrollView, Dropdown, TextInput, PointerCalls>();
    types.Add<ColourPicker, ShadeArea, HueStrip>();
    types.Add<FollowWorldPosition, FollowWorldTransform>();
}

void AddUiLoaders(App& app)
{
    app.Resources.AddLoader<Font>({".font"}, &Font::Load);
    // Both endings lead to the same function, so Sprite::Load has to cope with either kind of
    // file.
    app.Resources.AddLoader<Sprite>({".sprite", ".png"}, &Sprite::Load);
}

} // namespace tarnwick
