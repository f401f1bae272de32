#pragma once
#include "voxel/Frame.h"
#include <deque>

namespace tarnwick
{

/// Breaks a body of voxels into pieces: they grow side by side from one point until all that hangs together there is
/// shared out.
class VoxelCrack
{
public:
    struct Piece
    {
        /// In the order in which it grew.
        std::vector<CubelithPoint> Positions;
        /// Where it met another one.
        std::vector<CubelithPoint> Seam;
    };

    explicit VoxelCrack(const VoxelGrid& grid);
    explicit VoxelCrack(const Frame& frame) : VoxelCrack(frame.Grid()) {}
    /// The first point counts as living in any case. With `keepsMore` the first piece takes up the second one, if there
    /// are three.
    void Grow(const CubelithPoint& firstPoint, int numPieces, bool keepsMore);

    std::vector<Piece> Pieces;
    /// At least one came out tiny; the largest has been broken up again then.
    bool HadSmallPieces = false;

private:
    /// A piece while it grows, with the neighbours that it may take next.
    struct Growing
    {
        int Id;
        Piece Has;
        std::deque<CubelithPoint> Next;
        std::vector<bool> IsNext; // by voxel
    };
    Growing& begin();
    void take(Growing& piece, const CubelithPoint& point);
    /// The next one that nobody has taken meanwhile.
    std::optional<CubelithPoint> popNext(Growing& piece);
    bool growByOne(Growing& piece);
    void growAll();
    void breakUpLargest();

    const VoxelGrid _grid;
    std::vector<int> _takenBy; // by voxel: a piece's number; 0 for none
    std::vector<Growing> _growing;
    int _lastId = 0;
};

} // namespace tarnwick
