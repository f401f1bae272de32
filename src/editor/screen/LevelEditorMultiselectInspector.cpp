#include "editor/screen/LevelEditorMultiselectInspector.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/tools/AlignTool.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

namespace
{
using namespace AlignTool;

const Objects& selection() { return LevelEditorObjectPlacementManager::Instance()->GetSelectedSceneObjects(); }

/// The world axis that points to the right on the screen.
Vector3 screenRight()
{
    const Vector3 right = Camera::Main()->Right();
    return std::abs(right.X) >= std::abs(right.Z) ? Vector3(Sign(right.X), 0, 0) : Vector3(0, 0, Sign(right.Z));
}

/// The world axis that points down on the screen. If the camera looks down steeply, it is along the ground.
Vector3 screenDown()
{
    const Camera& eye = *Camera::Main();
    const Vector3 ahead = Cross(-Vector3::Up(), eye.Right());
    return AngleBetween(eye.Forward(), ahead) >= 45 ? Cross(Vector3::Up(), screenRight()) : -Vector3::Up();
}

/// Notifies listeners that the level has changed and needs saving.
void tellOfMove()
{
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    for (ObjectPlacedInLevel* placed : Objects(selection()))
        placed->RefreshSelectionVisuals(); // their skins have been recreated
}

void align(const Vector3& direction) { Align::ToDirection(direction, selection()), tellOfMove(); }
void centre(const Vector3& direction) { Align::ToCenter(direction, selection()), tellOfMove(); }
void distribute(const Vector3& direction) { Distribute::ToDirection(direction, selection()), tellOfMove(); }
void chain(ChainDirection side) { Chain::ChainObjects(side), tellOfMove(); }
} // namespace

void LevelEditorMultiselectInspector::Describe(TypeOf<LevelEditorMultiselectInspector>& type)
{
    using T = LevelEditorMultiselectInspector;
    type.Field("NameLabel", &T::NameLabel);
    type.Method("OnAlignLeftButtonDown", &T::OnAlignLeftButtonDown);
    type.Method("OnAlignHorizontalCenterButtonDown", &T::OnAlignHorizontalCenterButtonDown);
    type.Method("OnAlignRightButtonDown", &T::OnAlignRightButtonDown);
    type.Method("OnAlignTopButtonDown", &T::OnAlignTopButtonDown);
    type.Method("OnAlignVerticalCenterButtonDown", &T::OnAlignVerticalCenterButtonDown);
    type.Method("OnAlignBottomButtonDown", &T::OnAlignBottomButtonDown);
    type.Method("OnDistributeHorizontalButtonDown", &T::OnDistributeHorizontalButtonDown);
    type.Method("OnDistributeVerticalButtonDown", &T::OnDistributeVerticalButtonDown);
    type.Method("OnChainLeftButtonDown", &T::OnChainLeftButtonDown);
    type.Method("OnChainHorizontalCenterButtonDown", &T::OnChainHorizontalCenterButtonDown);
    type.Method("OnChainRightButtonDown", &T::OnChainRightButtonDown);
    type.Method("OnChainTopButtonDown", &T::OnChainTopButtonDown);
    type.Method("OnChainVerticalCenterButtonDown", &T::OnChainVerticalCenterButtonDown);
    type.Method("OnChainBottomButtonDown", &T::OnChainBottomButtonDown);
}

void LevelEditorMultiselectInspector::Initialize()
{
    Self().SetActive(false);
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    for (Event<> event : {GlobalEvents::LevelEditorSelectionChanged, GlobalEvents::LevelEditorFieldVisibilityChanged,
                          GlobalEvents::UILanguageChanged})
        GlobalEventManager::Instance()->AddEventListener(event, this,
                                                         &LevelEditorMultiselectInspector::refreshVisibility);
}

void LevelEditorMultiselectInspector::refreshVisibility()
{
    const int count = static_cast<int>(selection().size());
    Self().SetActive(count > 1);
    if (count > 1)
        NameLabel->SetText(Format(LocalizationManager::Instance()->GetTranslatedString("({0} items selected)"), count));
}

void LevelEditorMultiselectInspector::OnAlignLeftButtonDown() { align(-screenRight()); }
void LevelEditorMultiselectInspector::OnAlignHorizontalCenterButtonDown() { centre(screenRight()); }
void LevelEditorMultiselectInspector::OnAlignRightButtonDown() { align(screenRight()); }
void LevelEditorMultiselectInspector::OnAlignTopButtonDown() { align(-screenDown()); }
void LevelEditorMultiselectInspector::OnAlignVerticalCenterButtonDown() { centre(screenDown()); }
void LevelEditorMultiselectInspector::OnAlignBottomButtonDown() { align(screenDown()); }
void LevelEditorMultiselectInspector::OnDistributeHorizontalButtonDown() { distribute(screenRight()); }
void LevelEditorMultiselectInspector::OnDistributeVerticalButtonDown() { distribute(screenDown()); }
void LevelEditorMultiselectInspector::OnChainLeftButtonDown() { chain(ChainDirection::Left); }
void LevelEditorMultiselectInspector::OnChainHorizontalCenterButtonDown() { chain(ChainDirection::CenterHorizontal); }
void LevelEditorMultiselectInspector::OnChainRightButtonDown() { chain(ChainDirection::Right); }
void LevelEditorMultiselectInspector::OnChainTopButtonDown() { chain(ChainDirection::Top); }
void LevelEditorMultiselectInspector::OnChainVerticalCenterButtonDown() { chain(ChainDirection::CenterVertical); }
void LevelEditorMultiselectInspector::OnChainBottomButtonDown() { chain(ChainDirection::Bottom); }

} // namespace tarnwick
