#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

// Components for elements that exist only in some builds of the game; see GameVersionManager.

/// Deactivates its object in the selected builds, each time the object is enabled.
class HideIfGameVersion : public Component
{
public:
    bool HideIfSteam = false, HideIfItch = false, HideIfSwitch = false, HideIfXbox = false, HideIfPS4 = false;
    bool HideIfDevelopmentPreviewBuild = false, HideIfEditor = false, HideIfDemo = false;
    bool IgnoreThisComponentIfEditor = false;

    static void Describe(TypeOf<HideIfGameVersion>& type);

    void Hide();

    void OnEnabled() override { Hide(); }
};

/// Keeps its object active in the selected builds.
class ShowIfGameVersion : public Component
{
public:
    bool ShowIfSteam = false, ShowIfItch = false, ShowIfSwitch = false, ShowIfXbox = false, ShowIfPs4 = false;
    bool ShowIfDevelopmentPreviewBuild = false, ShowIfEditor = false, ShowIfDemo = false, ShowIfChapter5Visible = false;
    /// If false, the object is left as it is in the other builds.
    bool HideIfNotMatched = false;

    static void Describe(TypeOf<ShowIfGameVersion>& type);

    void OnStarted() override;
};

/// Changes the text of its object's label in some builds. An empty text means the default.
class ChangeTextIfGameVersion : public Component
{
public:
    bool useCurrentAsDefault = true;
    std::string defaultText, steamText, consoleText;

    static void Describe(TypeOf<ChangeTextIfGameVersion>& type);

    const std::string& GetSteamText() const { return steamText.empty() ? defaultText : steamText; }
    const std::string& GetConsoleText() const { return consoleText.empty() ? defaultText : consoleText; }

    void OnCreated() override;
};

class ChangeUIPositionIfConsoleVersion : public Component
{
public:
    Vector2 consoleArchonedPosition;

    static void Describe(TypeOf<ChangeUIPositionIfConsoleVersion>& type);

    void OnStarted() override;
};

/// For notices that one console requires in some regions. No build belongs to any of them.
class ShowIfPS4Region : public Component
{
public:
    bool ShowIfSIEA = false, ShowIfSIEE = false;

    static void Describe(TypeOf<ShowIfPS4Region>& type);

    static bool IsSIEA() { return false; }
    static bool IsSIEE() { return false; }

    void OnStarted() override { Self().SetActive((ShowIfSIEA && IsSIEA()) || (ShowIfSIEE && IsSIEE())); }
};

/// Marks elements that need the storefront. It does nothing, because no build has a storefront that could fail to
/// start.
class HideIfSteamNotInitialized : public Component
{
};

/// For elements that are meant only for developers.
class HideIfNotInEditor : public Component
{
public:
    static bool ShouldBeHidden();

    void OnStarted() override { Self().SetActive(!ShouldBeHidden()); }
};

/// Despite its name, it keeps the object active exactly while there is a main camera.
class HideIfMainCameraActive : public Component
{
public:
    Ref<Object> ObjectToHide;

    static void Describe(TypeOf<HideIfMainCameraActive>& type);

    void OnFrame() override;
};

/// Destroys its object on the selected platforms, but never on phones.
class DestroyOnSelectedPlaftorm : public Component
{
public:
    static void Describe(TypeOf<DestroyOnSelectedPlaftorm>& type);

    void OnCreated() override;

private:
    bool _pc = false, _ps4 = false, _xBoxOne = false, _nintendoSwitch = false;
};

} // namespace tarnwick
