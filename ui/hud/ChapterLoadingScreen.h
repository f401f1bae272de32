#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Image;

/// Shows how far something has come.
class LoadingBar : public Component
{
public:
    Ref<Image> Fill;

    static void Describe(TypeOf<LoadingBar>& type);
    /// 0..1.
    float Progress() const;
    void SetProgress(float progress);
};

/// In a level, it keeps the ChapterLoadingScreen up a little longer.
class DelayLoadingScreenHiding : public Component
{
public:
    float DelaySeconds = 0;

    static void Describe(TypeOf<DelayLoadingScreenHiding>& type);
};

/// Covers the screen while a chapter's level is built, and counts its objects: each is first made, and later started.
class ChapterLoadingScreen : public GamePanel
{
public:
    Ref<tarnwick::LoadingBar> LoadingBar;

    static void Describe(TypeOf<ChapterLoadingScreen>& type);

    void Show();
    /// Gives the level up.
    bool StepBack(const BackPress&) override;
    /// At once, or when the level's DelayLoadingScreenHiding says.
    void TryHideLoadingScreen();

    // What those who build the level tell it, whether it is shown or not.
    void StartLoadingLevelFile() { _screenState = ChapterLoadingScreenState::LOADING_LEVEL; }
    void StartLoadingObjects(int totalObjects);
    void CountDeserializedObject() { --_objectsToInstantiateRemaining; }
    void StartStartingObjects(int totalObjects);
    void CountStartedObject() { --_objectstoAwakenRemaining; }

    void OnFrame() override;

private:
    enum class ChapterLoadingScreenState
    {
        NOT_STARTED,
        LOADING_LEVEL,
        LOADING_OBJECTS,
        STARTING_OBJECTS,
        DONE
    };

    float progress() const;
    Routine waitThenHide(float seconds);

    ChapterLoadingScreenState _screenState = ChapterLoadingScreenState::NOT_STARTED;
    int _objectsToInstantiateTotal = 0, _objectsToInstantiateRemaining = 0;
    int _objectsToAwakenTotal = 0, _objectstoAwakenRemaining = 0;
    Running _hiding;
};

} // namespace tarnwick
