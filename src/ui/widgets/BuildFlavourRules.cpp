#include "ui/widgets/BuildFlavourRules.h"

#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GameVersionManager.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

namespace
{
using Flavour = GameVersionManager;

#ifdef _WIN32
constexpr bool runsOnWindows = true;
#else
constexpr bool runsOnWindows = false;
#endif
} // namespace

void HideIfGameVersion::Describe(TypeOf<HideIfGameVersion>& type)
{
    using T = HideIfGameVersion;
    type.Field("HideIfSteam", &T::HideIfSteam);
    type.Field("HideIfItch", &T::HideIfItch);
    type.Field("HideIfSwitch", &T::HideIfSwitch);
    type.Field("HideIfXbox", &T::HideIfXbox);
    type.Field("HideIfPS4", &T::HideIfPS4);
    type.Field("HideIfDevelopmentPreviewBuild", &T::HideIfDevelopmentPreviewBuild);
    type.Field("HideIfEditor", &T::HideIfEditor);
    type.Field("HideIfDemo", &T::HideIfDemo);
    type.Field("IgnoreThisComponentIfEditor", &T::IgnoreThisComponentIfEditor);
    type.Method("Hide", &T::Hide);
}

void HideIfGameVersion::Hide()
{
    if (IgnoreThisComponentIfEditor && Flavour::IsEditorBuild())
        return;
    if ((HideIfXbox && Flavour::IsXboxOneBuild()) || (HideIfSwitch && Flavour::IsSwitchBuild()) ||
        (HideIfSteam && Flavour::IsSteamBuild()) || (HideIfPS4 && Flavour::IsPS4Build()) ||
        (HideIfItch && Flavour::IsItchBuild()) ||
        (HideIfDevelopmentPreviewBuild && Flavour::IsDevelopmentPreviewBuild()) ||
        (HideIfDemo && Flavour::IsDemoVersion()) || (HideIfEditor && Flavour::IsEditorBuild()))
        Self().SetActive(false);
}

void ShowIfGameVersion::Describe(TypeOf<ShowIfGameVersion>& type)
{
    using T = ShowIfGameVersion;
    type.Field("ShowIfSteam", &T::ShowIfSteam);
    type.Field("ShowIfItch", &T::ShowIfItch);
    type.Field("ShowIfSwitch", &T::ShowIfSwitch);
    type.Field("ShowIfXbox", &T::ShowIfXbox);
    type.Field("ShowIfPs4", &T::ShowIfPs4);
    type.Field("ShowIfDevelopmentPreviewBuild", &T::ShowIfDevelopmentPreviewBuild);
    type.Field("ShowIfEditor", &T::ShowIfEditor);
    type.Field("ShowIfDemo", &T::ShowIfDemo);
    type.Field("ShowIfChapter5Visible", &T::ShowIfChapter5Visible);
    type.Field("HideIfNotMatched", &T::HideIfNotMatched);
}

void ShowIfGameVersion::OnStarted()
{
    const ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    const bool matches = (ShowIfXbox && Flavour::IsXboxOneBuild()) || (ShowIfPs4 && Flavour::IsPS4Build()) ||
                         (ShowIfSwitch && Flavour::IsSwitchBuild()) || (ShowIfSteam && Flavour::IsSteamBuild()) ||
                         (ShowIfItch && Flavour::IsItchBuild()) ||
                         (ShowIfDevelopmentPreviewBuild && Flavour::IsDevelopmentPreviewBuild()) ||
                         (ShowIfEditor && Flavour::IsEditorBuild()) ||
                         (ShowIfChapter5Visible && branch && branch->ShowChapter5) ||
                         (ShowIfDemo && Flavour::IsDemoVersion());
    if (matches || HideIfNotMatched)
        Self().SetActive(matches);
}

void ChangeTextIfGameVersion::Describe(TypeOf<ChangeTextIfGameVersion>& type)
{
    using T = ChangeTextIfGameVersion;
    type.Field("useCurrentAsDefault", &T::useCurrentAsDefault);
    type.Field("defaultText", &T::defaultText);
    type.Field("steamText", &T::steamText);
    type.Field("consoleText", &T::consoleText);
}

void ChangeTextIfGameVersion::OnCreated()
{
    std::string& text = Find<Label>()->Text;
    if (useCurrentAsDefault)
        defaultText = text;
    if (Flavour::IsSteamBuild())
        text = GetSteamText();
    else if (Flavour::IsConsoleBuild())
        text = GetConsoleText();
}

void ChangeUIPositionIfConsoleVersion::Describe(TypeOf<ChangeUIPositionIfConsoleVersion>& type)
{
    type.Field("consoleArchonedPosition", &ChangeUIPositionIfConsoleVersion::consoleArchonedPosition);
}

void ChangeUIPositionIfConsoleVersion::OnStarted()
{
    if (Flavour::IsConsoleBuild())
        Find<Rectangle>()->SetAnchoredPosition(consoleArchonedPosition);
}

void ShowIfPS4Region::Describe(TypeOf<ShowIfPS4Region>& type)
{
    type.Field("ShowIfSIEA", &ShowIfPS4Region::ShowIfSIEA);
    type.Field("ShowIfSIEE", &ShowIfPS4Region::ShowIfSIEE);
}

bool HideIfNotInEditor::ShouldBeHidden() { return !Flavour::IsEditorBuild(); }

void HideIfMainCameraActive::Describe(TypeOf<HideIfMainCameraActive>& type)
{
    type.Field("ObjectToHide", &HideIfMainCameraActive::ObjectToHide);
}

void HideIfMainCameraActive::OnFrame() { ObjectToHide->SetActive(Camera::Main() != nullptr); }

void DestroyOnSelectedPlaftorm::Describe(TypeOf<DestroyOnSelectedPlaftorm>& type)
{
    using T = DestroyOnSelectedPlaftorm;
    type.Field("_pc", &T::_pc);
    type.Field("_ps4", &T::_ps4);
    type.Field("_xBoxOne", &T::_xBoxOne);
    type.Field("_nintendoSwitch", &T::_nintendoSwitch);
}

void DestroyOnSelectedPlaftorm::OnCreated()
{
    if ((_pc && runsOnWindows) || (_ps4 && Flavour::IsPS4Build()) || (_xBoxOne && Flavour::IsXboxOneBuild()) ||
        (_nintendoSwitch && Flavour::IsSwitchBuild()))
        Self().DestroyNow();
}

} // namespace tarnwick
