#pragma once
#include "engine/base/Matrix.h"

class btMatrix3x3;
class btQuaternion;
class btTransform;
class btVector3;

namespace tarnwick
{

// Conversions between our types and the library's. They are templates, so that only files that use them need the
// library's headers.

template <class V = btVector3>
V ToBullet(const Vector3& v)
{
    return V(v.X, v.Y, v.Z);
}
template <class Q = btQuaternion>
Q ToBullet(const Quaternion& q)
{
    return Q(q.X, q.Y, q.Z, q.W);
}
/// The matrix must have no scale.
template <class T = btTransform, class M = btMatrix3x3, class V = btVector3>
T ToBullet(const Matrix& m)
{
    return T(M(m.X.X, m.Y.X, m.Z.X, m.X.Y, m.Y.Y, m.Z.Y, m.X.Z, m.Y.Z, m.Z.Z), V(m.Origin.X, m.Origin.Y, m.Origin.Z));
}
template <class V = btVector3>
Vector3 FromBullet(const V& v)
{
    return {float(v.x()), float(v.y()), float(v.z())};
}

} // namespace tarnwick
