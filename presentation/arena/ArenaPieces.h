#pragma once
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"

namespace tarnwick
{

// What makes a piece of the stadium follow the level that is played in it.

/// Gives its renderer the material of the level's style.
class ArenaMaterialSwapper : public Component
{
public:
    bool IsUpgradeRoom = false;

    static void Describe(TypeOf<ArenaMaterialSwapper>& type);
    void OnCreated() override { _renderer = Find<MeshRenderer>(); }
    void OnStarted() override;

private:
    void refresh();
    Ref<MeshRenderer> _renderer;
};

/// Shows the banners that the level asks for; those before stay when it asks for a kind that is not there.
class ArenaBannerSwapper : public Component
{
public:
    /// By BannerStyle.
    std::vector<std::shared_ptr<Mesh>> MeshAlternatives;
    Ref<MeshRenderer> BannerMeshFilter;

    static void Describe(TypeOf<ArenaBannerSwapper>& type);
    void OnStarted() override;

private:
    void refresh();
};

/// Shows its object while the level asks for one of the forms of the stadium that it belongs to.
class ShowHideArenaMesh : public Component
{
public:
    bool IsSimpleLower = false, IsSimpleUpper = false, IsDetailedLower = false, IsDetailedUpper = false;

    /// After the others on its object, which would not start, and so never listen, once it is hidden.
    static constexpr int StartStage = 110;
    static void Describe(TypeOf<ShowHideArenaMesh>& type);
    void OnStarted() override;

private:
    void refresh();
};

/// Hides its object in levels that take place elsewhere.
class HideIfLevelHidesArena : public Component
{
public:
    /// In games of several players, whatever the level says, and in no others.
    bool HideOnlyInMultiplayer = false;

    /// It listens before the start-up spawns a level.
    static constexpr int StartStage = 0;
    static void Describe(TypeOf<HideIfLevelHidesArena>& type);
    void OnStarted() override;
    void OnDestroyed() override;

private:
    void refresh();
};

/// Everything below its object that is only looked at comes into the object's layer. Nested templates have one of their
/// own, and what something can bump into keeps that.
class SpreadsLayer : public Component
{
public:
    static void Describe(TypeOf<SpreadsLayer>&) {}
    void OnCreated() override;
};

/// The editor's switch for a level that hides the arena. It is not offered: the level's type decides.
class HideArenaToggle : public Component
{
public:
    static void Describe(TypeOf<HideArenaToggle>& type);
    void OnToggleChanged();
    void OnCreated() override { Self().SetActive(false); }
};

} // namespace tarnwick
