#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

// For elements that make sense in some builds of the game only; see GameVersionManager.

/// Switches its object off, and off again, in the builds that are named.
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

/// Keeps its object in the builds that are named.
class ShowIfGameVersion : public Component
{
public:
    bool ShowIfSteam = false, ShowIfItch = false, ShowIfSwitch = false, ShowIfXbox = false, ShowIfPs4 = false;
    bool ShowIfDevelopmentPreviewBuild = false, ShowIfEditor = false, ShowIfDemo = false, ShowIfChapter5Visible = false;
    /// Otherwise the other builds leave it as it is.
    bool HideIfNotMatched = false;

    static void Describe(TypeOf<ShowIfGameVersion>& type);

    void OnStarted() override;
};

/// Gives the label of its object another text in some builds. An empty one stands for the default.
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

/// For notices that one console wants in some regions. No build belongs to any.
class ShowIfPS4Region : public Component
{
public:
    bool ShowIfSIEA = false, ShowIfSIEE = false;

    static void Describe(TypeOf<ShowIfPS4Region>& type);

    static bool IsSIEA() { return false; }
    static bool IsSIEE() { return false; }

    void OnStarted() override { Self().SetActive((ShowIfSIEA && IsSIEA()) || (ShowIfSIEE && IsSIEE())); }
};

/// Marks what needs the storefront. It stays as it is: no build has a storefront that could fail to start.
class HideIfSteamNotInitialized : public Component
{
};

/// For what only those who build the game are to see.
class HideIfNotInEditor : public Component
{
public:
    static bool ShouldBeHidden();

    void OnStarted() override { Self().SetActive(!ShouldBeHidden()); }
};

/// Whatever its name says: the object is active exactly while there is a main camera.
class HideIfMainCameraActive : public Component
{
public:
    Ref<Object> ObjectToHide;

    static void Describe(TypeOf<HideIfMainCameraActive>& type);

    void OnFrame() override;
};

/// Destroys its object on the platforms that are named; never on a phone.
class DestroyOnSelectedPlaftorm : public Component
{
public:
    static void Describe(TypeOf<DestroyOnSelectedPlaftorm>& type);

    void OnCreated() override;

private:
    bool _pc = false, _ps4 = false, _xBoxOne = false, _nintendoSwitch = false;
};

} // namespace tarnwick
