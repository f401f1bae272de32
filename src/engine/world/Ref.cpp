#include "engine/world/Ref.h"

namespace tarnwick
{

namespace
{
/// Numbers are only compared with each other, so one counter per thread is enough for all Apps on that thread.
thread_local uint64_t lastLife = 0;
} // namespace

Life* Living::Lives() const
{
    if (!_life)
        _life = new Life{const_cast<Living*>(this), ++lastLife, 0, _alive, nullptr};
    return _life;
}

void Living::EndLife()
{
    _alive = false;
    if (_life)
        _life->Alive = false;
}

Living::~Living()
{
    if (!_life)
        return;
    _life->Alive = false;
    _life->Target = nullptr;
    if (_life->References == 0)
        delete _life;
}

void Release(Life* life)
{
    if (!life->Target)
        delete life;
}

} // namespace tarnwick
