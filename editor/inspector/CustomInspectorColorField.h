#pragma once
#include "editor/inspector/InspectorFields.h"

namespace tarnwick
{

class Button;
class ColourPicker;
class CustomInspectorColorField;

/// The one colour picker that may be open in the editor. It belongs to one line of the inspector.
class ColorPickerPopup final : public Component
{
public:
    Ref<Label> Title;
    Ref<Button> CloseButton;
    /// None while the inspector makes its lines anew.
    Ref<CustomInspectorColorField> Owner;
    /// The names of the value that it changes: another object's line of the same names takes it over.
    std::string ClassName, FieldName;

    static void Describe(TypeOf<ColorPickerPopup>& type);
    void OnCreated() override;
};

/// A line with a colour, which opens the colour picker.
class CustomInspectorColorField final : public InspectorField
{
public:
    Ref<Image> ColorPreviewBox;
    Ref<ColorPickerPopup> ColorPickerTemplate;

    static void Describe(TypeOf<CustomInspectorColorField>& type);
    void Initialize(std::shared_ptr<CustomInspectorValue> value) override;
    void OnColorClicked();
    void AttachToColorPicker();
    void DetachFromPicker();
    void OnColorChanged(const Colour& color);

    static bool ColorPickerPopupExists() { return GetColorPicker(); }
    /// Null while none is open.
    static ColourPicker* GetColorPicker();
    static void HideColorPicker();
    /// Open, but its line has gone.
    static bool IsColorPickerWithoutOwner();

private:
    std::shared_ptr<CustomInspectorColorValue> _customInspectorColorValue;
};

} // namespace tarnwick
