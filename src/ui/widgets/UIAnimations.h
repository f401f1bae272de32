#pragma once

#include "core/util/MinMaxRange.h"
#include "engine/world/App.h"
#include <map>

namespace tarnwick
{

class Image;
class Label;
class Sprite;

// Small animations for interface elements, all in game time.

/// Is thrown, and falls while spinning.
class FallingUIElement : public Component
{
public:
    /// Negative values pull downwards.
    float Gravity = 0;
    MinMaxRange StartVelocityX, StartVelocityY, StartAngularVelocity;

    static void Describe(TypeOf<FallingUIElement>& type);

    void OnStarted() override;
    void OnFrame() override;

private:
    Vector2 _velocity;
    float _angularVelocity = 0;
};

/// Types out the label's initial text, with a pause after each line.
class LineByLineTextWriter : public Component
{
public:
    Ref<Label> TextField;
    float CharatersPerSecond = 20;
    float WaitForNewLines = 0;

    static void Describe(TypeOf<LineByLineTextWriter>& type);

    void OnStarted() override;
    void OnFrame() override;

private:
    std::string _textToWrite;
    size_t _written = 0; // in bytes
    float _sinceLastCharacter = 0, _newLinePause = 0;
};

/// Shows several texts in turn.
class TimedTextSwapper : public Component
{
public:
    Ref<Label> TargetLabel;
    std::vector<std::string> TextFrames;
    float WaitBetweenSwaps = 1;

    static void Describe(TypeOf<TimedTextSwapper>& type);

    void OnFrame() override;

private:
    double _lastSwapTime = 0;
    size_t _textIndex = 0;
};

/// Shows several pictures in turn.
class ImageSpriteAnimation : public Component
{
public:
    std::vector<std::shared_ptr<Sprite>> Sprites;
    float FramesPerSecond = 12;
    Ref<tarnwick::Image> Image;

    static void Describe(TypeOf<ImageSpriteAnimation>& type);

    void OnFrame() override;

private:
    float _playHead = 0;
};

/// Remembers the flags of its object's animator, and sets them again whenever the object becomes active.
class AnimatorBoolSaver : public Component
{
public:
    void SetBool(const std::string& boolName, bool value);

    void OnEnabled() override;

private:
    std::map<std::string, bool> _boolValues;
};

} // namespace tarnwick
