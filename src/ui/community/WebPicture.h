#pragma once
#include <atomic>
#include <memory>
#include <string>

namespace tarnwick
{

class Sprite;

/// A picture from the web, which may still be loading. All users of the same address share one picture. Its size is
/// limited, and it is decoded and scaled down on another thread, so that it never delays a frame.
class WebPicture
{
public:
    static constexpr size_t LargestFile = 4 << 20;
    static constexpr int LongestSide = 4096, LongestSideShown = 640;

    static std::shared_ptr<const WebPicture> Of(const std::string& address);

    bool IsOver() const { return _isOver; }
    /// Set once loading has ended. Null if there is no picture.
    const std::shared_ptr<tarnwick::Sprite>& Sprite() const { return _sprite; }

private:
    void unpack(const std::string& file);

    std::atomic<bool> _isOver = false;
    std::shared_ptr<tarnwick::Sprite> _sprite;
};

} // namespace tarnwick
