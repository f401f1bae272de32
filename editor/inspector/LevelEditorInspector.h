#pragma once
#include "editor/inspector/InspectorFields.h"

namespace tarnwick
{

class CustomInspectorColorField;
class InspectorVector3Panel;
class Rectangle;
class ScrollView;

/// Shows the one selected object of the level: its name, where it stands, and a line for each of its values and
/// methods. It is as high as they need, and scrolls where the screen is lower.
class LevelEditorInspector final : public Component
{
public:
    Ref<Label> NameLabel;
    Ref<InspectorVector3Panel> PositionPanel, RotationPanel, ScalePanel;
    /// Holds everything.
    Ref<ScrollView> CustomValuesScrollRect;
    /// The lines, below name and panels. It is empty while nothing is selected.
    Ref<Object> CustomFieldContainer;

    // What the list is made of.
    Ref<CustomInspectorInputField> CustomFieldEditorTemplate, CustomFieldEditorStringInputTemplate;
    Ref<CustomInspectorDropdownField> CustomFieldEditorDropdownTemplate;
    Ref<CustomInspectorCheckBox> CustomFieldCheckBoxTemplate;
    Ref<CustomInspectorStringToggleListDisplay> CustomFieldStringToggleListTemplate;
    Ref<CustomInspectorColorField> CustomFieldColorTemplate;
    Ref<CustomInspectorMethodCalledFromAnimationDropdown> CustomInspectorMethodCalledFromAnimationDropdownTemplate;
    Ref<CustomInspectorDescriptionBox> CustomInspectorDescriptionBoxTemplate;
    Ref<LevelEditorMethodButton> MethodButtonTemplate;

    static void Describe(TypeOf<LevelEditorInspector>& type);
    void OnCreated() override;
    void OnFrame() override;

private:
    void refreshVisibility();
    void showTransforms(ObjectPlacedInLevel& placed);
    void showValues(ObjectPlacedInLevel& placed);
    void removeLines();
    void renderCustomInspectorValue(const std::shared_ptr<CustomInspectorValue>& value);
    void refreshClampedHeightOfInspector();

    /// Whose lines these are.
    Ref<ObjectPlacedInLevel> _shown;
    bool _wasCustomRotationAllowedLastFrame = false;
};

} // namespace tarnwick
