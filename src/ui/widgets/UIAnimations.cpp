#include "ui/widgets/UIAnimations.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Sprite.h"

namespace tarnwick
{

void FallingUIElement::Describe(TypeOf<FallingUIElement>& type)
{
    using T = FallingUIElement;
    type.Field("Gravity", &T::Gravity);
    type.Field("StartVelocityX", &T::StartVelocityX);
    type.Field("StartVelocityY", &T::StartVelocityY);
    type.Field("StartAngularVelocity", &T::StartAngularVelocity);
}

void FallingUIElement::OnStarted()
{
    _velocity.X = StartVelocityX.GetRandomValue();
    _velocity.Y = StartVelocityY.GetRandomValue();
    _angularVelocity = StartAngularVelocity.GetRandomValue();
}

void FallingUIElement::OnFrame()
{
    const float seconds = Time().Delta;
    Rectangle& element = *Find<Rectangle>();
    _velocity.Y += Gravity * seconds;
    element.SetAnchoredPosition(element.AnchoredPosition() + _velocity * seconds);
    Self().Turn(_angularVelocity * seconds, Vector3::Forward());
}

void LineByLineTextWriter::Describe(TypeOf<LineByLineTextWriter>& type)
{
    type.Field("TextField", &LineByLineTextWriter::TextField);
    type.Field("CharatersPerSecond", &LineByLineTextWriter::CharatersPerSecond);
    type.Field("WaitForNewLines", &LineByLineTextWriter::WaitForNewLines);
}

void LineByLineTextWriter::OnStarted() { _textToWrite = std::exchange(TextField->Text, {}); }

void LineByLineTextWriter::OnFrame()
{
    if (_written == _textToWrite.size())
        return SetEnabled(false);
    if (_newLinePause > 0)
    {
        _newLinePause -= Time().Delta;
        return;
    }
    _sinceLastCharacter += Time().Delta;
    const int count = CutToInt(_sinceLastCharacter * CharatersPerSecond);
    if (count < 1)
        return;
    _sinceLastCharacter -= static_cast<float>(count) / CharatersPerSecond;
    auto continuesCharacter = [](char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; };
    for (int i = 0; i < count && _written < _textToWrite.size(); ++i)
    {
        do
            TextField->Text += _textToWrite[_written++];
        while (_written < _textToWrite.size() && continuesCharacter(_textToWrite[_written]));
        if (TextField->Text.back() == '\n')
        {
            _newLinePause = WaitForNewLines;
            break;
        }
    }
}

void TimedTextSwapper::Describe(TypeOf<TimedTextSwapper>& type)
{
    type.Field("TargetLabel", &TimedTextSwapper::TargetLabel);
    type.Field("TextFrames", &TimedTextSwapper::TextFrames);
    type.Field("WaitBetweenSwaps", &TimedTextSwapper::WaitBetweenSwaps);
}

void TimedTextSwapper::OnFrame()
{
    if (TextFrames.empty() || Time().Now < _lastSwapTime + WaitBetweenSwaps)
        return;
    TargetLabel->Text = TextFrames[_textIndex++ % TextFrames.size()];
    _lastSwapTime = Time().Now;
}

void ImageSpriteAnimation::Describe(TypeOf<ImageSpriteAnimation>& type)
{
    type.Field("Sprites", &ImageSpriteAnimation::Sprites);
    type.Field("FramesPerSecond", &ImageSpriteAnimation::FramesPerSecond);
    type.Field("Image", &ImageSpriteAnimation::Image);
}

void ImageSpriteAnimation::OnFrame()
{
    if (Sprites.empty() || FramesPerSecond <= 0)
        return;
    const float total = static_cast<float>(Sprites.size()) / FramesPerSecond;
    _playHead += Time().Delta;
    if (_playHead > total)
        _playHead -= total;
    if (const auto index = static_cast<size_t>(_playHead * FramesPerSecond); index < Sprites.size())
        Image->Sprite = Sprites[index];
}

void AnimatorBoolSaver::SetBool(const std::string& boolName, bool value)
{
    _boolValues[boolName] = value;
    if (Animator* animator = Find<Animator>())
        animator->SetBool(boolName, value);
}

void AnimatorBoolSaver::OnEnabled()
{
    if (Animator* animator = Find<Animator>())
        for (const auto& [name, value] : _boolValues)
            animator->SetBool(name, value);
}

} // namespace tarnwick
