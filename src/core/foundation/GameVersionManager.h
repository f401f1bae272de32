#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// What a program is built for. docs/building.md describes how to choose one.
enum class BuildFlavour
{
    Steam,
    Itch,
    XboxOne,
    Switch,
    PS4,
    // Distributed through the same store as the first one.
    Demo,
    DevelopmentPreview,
    /// For the developers of the game.
    Editor
};

/// The store, platform and purpose that this program was built for. Code that differs between builds checks it here.
/// The values never change at runtime.
class GameVersionManager : public Singleton<GameVersionManager>
{
public:
    static bool IsEditorBuild() { return purpose().Flavour == BuildFlavour::Editor; }
    static bool IsSteamBuild() { return !IsItchBuild() && !IsConsoleBuild(); }
    static bool IsItchBuild() { return purpose().Flavour == BuildFlavour::Itch; }
    static bool IsXboxOneBuild() { return purpose().Flavour == BuildFlavour::XboxOne; }
    static bool IsSwitchBuild() { return purpose().Flavour == BuildFlavour::Switch; }
    static bool IsPS4Build() { return purpose().Flavour == BuildFlavour::PS4; }
    static bool IsConsoleBuild() { return IsXboxOneBuild() || IsSwitchBuild() || IsPS4Build(); }
    static bool IsDevelopmentPreviewBuild() { return purpose().Flavour == BuildFlavour::DevelopmentPreview; }
    static bool IsDemoVersion() { return purpose().Flavour == BuildFlavour::Demo; }
    /// True for a program that hosts matches and has no player of its own.
    static bool IsMultiplayerServerBuild() { return purpose().IsMultiplayerServer; }

    // To be called first in every program. Each App has its own value, so that tests can run several side by side.
    static void SetFlavour(App& app, BuildFlavour flavour) { app.Kept<Purpose>().Flavour = flavour; }
    static void SetMultiplayerServerBuild(App& app) { app.Kept<Purpose>().IsMultiplayerServer = true; }

    static constexpr const char* GetOperatingSystemString() { return "WIN"; }
    static constexpr const char* GetDemoVersionString() { return ""; }
    /// The name by which the game's servers know this build.
    static std::string GetPlatformName()
    {
        return std::string("Steam ") + GetOperatingSystemString() + GetDemoVersionString();
    }

private:
    struct Purpose
    {
        BuildFlavour Flavour = BuildFlavour::Steam;
        bool IsMultiplayerServer = false;
    };
    static const Purpose& purpose() { return App::Current().Kept<Purpose>(); }
};

} // namespace tarnwick
