#include "editor/inspector/LevelEditorInspector.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolRestriction.h"
#include "editor/LevelEditorUI.h"
#include "editor/inspector/CustomInspectorColorField.h"
#include "editor/inspector/InspectorVector3Panel.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "level/objects/LevelEditorRenameItem.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/objects/ReplaceMaterial.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "ui/widgets/MenuHelpers.h"
#include <set>

namespace tarnwick
{

namespace
{
/// Space between the edges of the panel and its content.
constexpr float margin = 8;

/// Null unless exactly one object is selected.
ObjectPlacedInLevel* selectedObject()
{
    const auto& selected = LevelEditorObjectPlacementManager::Instance()->GetSelectedSceneObjects();
    return selected.size() == 1 ? selected.front().Get() : nullptr;
}

bool isCustomRotationAllowed(const ObjectPlacedInLevel& placed)
{
    const LevelEditorToolRestrictionOverride* tools = placed.Find<LevelEditorToolRestrictionOverride>();
    return tools && tools->AllowCustomRotation;
}
} // namespace

void LevelEditorInspector::Describe(TypeOf<LevelEditorInspector>& type)
{
    using T = LevelEditorInspector;
    type.Field("NameLabel", &T::NameLabel);
    type.Field("PositionPanel", &T::PositionPanel);
    type.Field("RotationPanel", &T::RotationPanel);
    type.Field("ScalePanel", &T::ScalePanel);
    type.Field("CustomValuesScrollRect", &T::CustomValuesScrollRect);
    type.Field("CustomFieldContainer", &T::CustomFieldContainer);
    type.Field("CustomFieldEditorTemplate", &T::CustomFieldEditorTemplate);
    type.Field("CustomFieldEditorStringInputTemplate", &T::CustomFieldEditorStringInputTemplate);
    type.Field("CustomFieldEditorDropdownTemplate", &T::CustomFieldEditorDropdownTemplate);
    type.Field("CustomFieldCheckBoxTemplate", &T::CustomFieldCheckBoxTemplate);
    type.Field("CustomFieldStringToggleListTemplate", &T::CustomFieldStringToggleListTemplate);
    type.Field("CustomFieldColorTemplate", &T::CustomFieldColorTemplate);
    type.Field("CustomInspectorMethodCalledFromAnimationDropdownTemplate",
               &T::CustomInspectorMethodCalledFromAnimationDropdownTemplate);
    type.Field("CustomInspectorDescriptionBoxTemplate", &T::CustomInspectorDescriptionBoxTemplate);
    type.Field("MethodButtonTemplate", &T::MethodButtonTemplate);
}

void LevelEditorInspector::OnCreated()
{
    Self().SetActive(false);
    GlobalEventManager& events = *GlobalEventManager::Instance();
    for (Event<> event : {GlobalEvents::LevelEditorSelectionChanged, GlobalEvents::LevelEditorFieldVisibilityChanged,
                          GlobalEvents::LevelEditorFieldsValuesChanged,
                          GlobalEvents::LevelEditorAnimationSelectionChanged, GlobalEvents::UILanguageChanged})
        events.AddEventListener(event, this, &LevelEditorInspector::refreshVisibility);
    for (Event<> event :
         {GlobalEvents::LevelEditorResizablePanelResized, GlobalEvents::LevelEditorAnimationPanelVisibilityChanged,
          GlobalEvents::ScreenDimensionsChanged})
        events.AddEventListener(event, this, &LevelEditorInspector::refreshClampedHeightOfInspector);
}

void LevelEditorInspector::refreshVisibility()
{
    ObjectPlacedInLevel* placed = selectedObject();
    Self().SetActive(placed);
    if (!placed)
    {
        _shown = nullptr;
        removeLines();
        if (!LevelEditorObjectPlacementManager::Instance()->IsDeselectingButGoingToReselect())
            CustomInspectorColorField::HideColorPicker();
        return;
    }
    showTransforms(*placed);
    if (!placed->HasChildTransformSelected())
        showValues(*placed);
    else if (_shown != *placed)
        removeLines();
    refreshClampedHeightOfInspector();
    // Keep the scroll position when a value changes, but start at the top for another object.
    if (std::exchange(_shown, *placed) != *placed)
        CustomValuesScrollRect->SetVerticalPosition(1);
}

void LevelEditorInspector::showTransforms(ObjectPlacedInLevel& placed)
{
    const bool hasChild = placed.HasChildTransformSelected();
    PositionPanel->SetObjectToMonitor(placed);
    ScalePanel->SetObjectToMonitor(placed);
    RotationPanel->SetObjectToMonitor(placed, &placed.GetSelectedChildOrRootTransform());

    _wasCustomRotationAllowedLastFrame = isCustomRotationAllowed(placed);
    const LevelEditorToolRestriction* tools = placed.Find<LevelEditorToolRestriction>();
    const auto isAllowed = [&](LevelEditorToolType tool) { return !tools || !tools->IsToolRestricted(tool); };
    PositionPanel->Self().SetActive(!hasChild && isAllowed(LevelEditorToolType::Move));
    ScalePanel->Self().SetActive(!hasChild && isAllowed(LevelEditorToolType::Scale));
    RotationPanel->Self().SetActive(hasChild || _wasCustomRotationAllowedLastFrame ||
                                    isAllowed(LevelEditorToolType::Rotate));
}

void LevelEditorInspector::removeLines()
{
    for (CustomInspectorColorField* line : CustomFieldContainer->AllBelow<CustomInspectorColorField>(Look::Everywhere))
        line->DetachFromPicker();
    CustomFieldContainer->DestroyChildren();
}

void LevelEditorInspector::showValues(ObjectPlacedInLevel& placed)
{
    removeLines();
    World& world = App::Current().World;
    const Placement inList(*CustomFieldContainer);
    std::shared_ptr<CustomInspectorValue> sections;
    std::set<std::pair<std::string, std::string>> names; // one row for all values with the same names
    for (const auto& value : CustomInspectorValues(placed.GetCustomInspectorValues()))
        if (value->ClassName == "SectionMember")
            sections = value;
        else if (names.emplace(value->ClassName, value->FieldName).second)
            renderCustomInspectorValue(value);
    const bool isAnimating = LevelEditorAnimationManager::Instance()->HasSelectedAnimation();
    for (const LevelEditorMethod& method : placed.GetLevelEditorMethods())
        if (isAnimating || !method.OnlyShowInInspectorIfAnimating)
            world.Instantiate(*MethodButtonTemplate, inList).Initialize(method);
    if (isAnimating && !placed.GetMethodsCalledFromAnimation().empty())
        world.Instantiate(*CustomInspectorMethodCalledFromAnimationDropdownTemplate, inList)
            .Initialize(placed, placed.GetMethodsCalledFromAnimation());
    if (sections)
        renderCustomInspectorValue(sections);
    if (const LevelEditorComponentDescription* description = placed.Find<LevelEditorComponentDescription>())
        world.Instantiate(*CustomInspectorDescriptionBoxTemplate, inList)
            .RenderDescription(Translated(description->Description));

    const ReplaceMaterial* skin = placed.Find<ReplaceMaterial>();
    if (!skin || !skin->IsUsingCustomColor() || CustomInspectorColorField::IsColorPickerWithoutOwner())
        CustomInspectorColorField::HideColorPicker();
}

void LevelEditorInspector::renderCustomInspectorValue(const std::shared_ptr<CustomInspectorValue>& value)
{
    if (value->ShouldHideFromInspector())
        return;
    const auto add = [&](auto& model)
    { App::Current().World.Instantiate(*model, Placement(*CustomFieldContainer)).Initialize(value); };
    const CustomInspectorValue* kind = value.get();
    const auto* text = dynamic_cast<const CustomInspectorStringValue*>(kind);
    if (dynamic_cast<const CustomInspectorBoolValue*>(kind))
        add(CustomFieldCheckBoxTemplate);
    else if (dynamic_cast<const CustomInspectorColorValue*>(kind))
        add(CustomFieldColorTemplate);
    else if (!dynamic_cast<const CustomInspectorFloatValue*>(kind) && value->HasADropdown(value->FieldName))
    {
        if (value->ShouldShowDropdown(value->FieldName))
            add(CustomFieldEditorDropdownTemplate);
    }
    else if (text && text->HasStringToggleList())
        add(CustomFieldStringToggleListTemplate);
    else if (text)
        add(CustomFieldEditorStringInputTemplate);
    else
        add(CustomFieldEditorTemplate);
}

void LevelEditorInspector::refreshClampedHeightOfInspector()
{
    if (!Self().IsActiveSelf())
        return;
    const ObjectPlacedInLevel* placed = selectedObject();
    CustomFieldContainer->SetActive(placed && !placed->HasChildTransformSelected() &&
                                    CustomFieldContainer->ChildCount() > 0);
    const float height = CustomValuesScrollRect->Content->PreferredHeight() + 2 * margin;

    // The room between the panel's upper edge and the animation panel, or the edge of the screen.
    Rectangle& frame = *Find<Rectangle>();
    float room = Self().Parent()->Find<Rectangle>()->Height() + frame.AnchoredPosition().Y;
    if (const LevelEditorAnimationPanel* animations = LevelEditorUI::Instance()->AnimationPanel;
        animations && animations->IsShowing())
        room -= animations->GetHeight();
    frame.SetHeight(std::min(height, room));
}

void LevelEditorInspector::OnFrame()
{
    FollowTabKey(Self());
    const ObjectPlacedInLevel* placed = selectedObject();
    if (!placed)
        return;
    std::string name = placed->GetDisplayName();
    if (placed->HasChildTransformSelected())
        name += " : " + placed->GetSelectedChildName();
    if (name != NameLabel->Text)
        NameLabel->Text = name;
    if (isCustomRotationAllowed(*placed) != _wasCustomRotationAllowedLastFrame)
        refreshVisibility();
}

} // namespace tarnwick
