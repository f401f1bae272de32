#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Image;

/// A progress bar.
class LoadingBar : public Component
{
public:
    Ref<Image> Fill;

    static void Describe(TypeOf<LoadingBar>& type);
    /// 0..1.
    float Progress() const;
    void SetProgress(float progress);
};

/// If a level contains this, the ChapterLoadingScreen stays up a little longer.
class DelayLoadingScreenHiding : public Component
{
public:
    float DelaySeconds = 0;

    static void Describe(TypeOf<DelayLoadingScreenHiding>& type);
};

/// Covers the screen while a chapter's level is built. Progress is measured in objects, each of which is first created
/// and later started.
class ChapterLoadingScreen : public GamePanel
{
public:
    Ref<tarnwick::LoadingBar> LoadingBar;

    static void Describe(TypeOf<ChapterLoadingScreen>& type);

    void Show();
    /// Stops loading and leaves the level.
    bool StepBack(const BackPress&) override;
    /// Hides the screen at once, or after the delay that the level's DelayLoadingScreenHiding sets.
    void TryHideLoadingScreen();

    // The code that builds the level calls these, whether the screen is shown or not.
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
