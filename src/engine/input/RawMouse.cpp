#include "engine/input/RawMouse.h"
#include <SDL.h>
#if defined(SDL_VIDEO_DRIVER_X11)
#include <X11/extensions/XInput2.h>
#include <map>
#include <string_view>
#include <utility>

namespace tarnwick
{

/// Has a connection of its own, so that SDL's events stay complete.
struct RawMouse::Listener
{
    struct Closer
    {
        void operator()(Display* screen) const { XCloseDisplay(screen); }
    };
    std::unique_ptr<Display, Closer> Screen{XOpenDisplay(nullptr)};
    int Extension = 0;
    std::map<int, bool> ReportMovements; // by device
    /// True if the device that moved last reports movements.
    bool Counts = true;

    bool Begin()
    {
        int event, error, major = 2, minor = 1; // since 2.1, movements also arrive while SDL holds the pointer
        if (!Screen || !XQueryExtension(Screen.get(), "XInputExtension", &Extension, &event, &error) ||
            XIQueryVersion(Screen.get(), &major, &minor) != 0)
            return false;
        unsigned char moves[XIMaskLen(XI_LASTEVENT)] = {}, devices[XIMaskLen(XI_LASTEVENT)] = {};
        XISetMask(moves, XI_RawMotion);
        XISetMask(devices, XI_HierarchyChanged);
        XIEventMask wanted[] = {{XIAllMasterDevices, sizeof moves, moves}, {XIAllDevices, sizeof devices, devices}};
        XISelectEvents(Screen.get(), DefaultRootWindow(Screen.get()), wanted, 2);
        XFlush(Screen.get());
        return true;
    }

    bool HasMovements(int device)
    {
        const auto [known, isNew] = ReportMovements.try_emplace(device, false);
        // Asks for all devices, because asking for a single one that has just been unplugged would end the program.
        int count = 0;
        XIDeviceInfo* all = isNew ? XIQueryDevice(Screen.get(), XIAllDevices, &count) : nullptr;
        for (int i = 0; i < count; ++i)
            for (int j = 0; all[i].deviceid == device && j < all[i].num_classes; ++j)
                if (const auto* axis = reinterpret_cast<const XIValuatorClassInfo*>(all[i].classes[j]);
                    axis->type == XIValuatorClass && axis->number == 0)
                    known->second = axis->mode == XIModeRelative;
        if (all)
            XIFreeDeviceInfo(all);
        return known->second;
    }

    std::optional<Vector2> Take()
    {
        Vector2 way;
        bool hasMovements = false, hasPositions = false;
        while (XPending(Screen.get()) > 0)
        {
            XEvent event;
            XNextEvent(Screen.get(), &event);
            if (event.type != GenericEvent || event.xcookie.extension != Extension)
                continue;
            if (event.xcookie.evtype != XI_RawMotion)
            {
                ReportMovements.clear(); // a new device can get the number of an old one
                continue;
            }
            if (!XGetEventData(Screen.get(), &event.xcookie))
                continue;
            const auto& moved = *static_cast<const XIRawEvent*>(event.xcookie.data);
            const double* value = moved.raw_values;
            const double x = XIMaskIsSet(moved.valuators.mask, 0) ? *value++ : 0,
                         y = XIMaskIsSet(moved.valuators.mask, 1) ? *value : 0;
            if (HasMovements(moved.sourceid))
                way += Vector2(static_cast<float>(x), static_cast<float>(y)), hasMovements = true;
            else
                hasPositions = true;
            XFreeEventData(Screen.get(), &event.xcookie);
        }
        // SDL's copy of a movement can arrive a frame before this one, or after it. So nothing counts in the frame in
        // which the player takes another kind of device, and no movement counts twice.
        if (const bool counted = Counts; hasMovements || hasPositions)
            if (Counts = hasMovements; Counts != counted)
                return Vector2();
        return Counts ? std::optional(way) : std::nullopt;
    }
};

RawMouse::RawMouse()
{
    SDL_version version;
    SDL_GetVersion(&version);
    const char* system = SDL_GetCurrentVideoDriver();
    if (version.major != 2 || version.minor >= 28 || !system || std::string_view(system) != "x11")
        return;
    _listener = std::make_unique<Listener>();
    if (!_listener->Begin())
        _listener.reset();
}

std::optional<Vector2> RawMouse::Take() { return _listener ? _listener->Take() : std::nullopt; }
#else
namespace tarnwick
{

struct RawMouse::Listener
{
};

RawMouse::RawMouse() = default;

std::optional<Vector2> RawMouse::Take() { return std::nullopt; }
#endif

RawMouse::~RawMouse() = default;

} // namespace tarnwick
