// Finds the line to which a wall belongs, for the tap that selects all of it.
#pragma once

#include <vector>

namespace vorn {

class BuildingSelection;
class TileEntity;

namespace AutoMultiSelector {

// The walls that aren't selected yet in the row and the column of the selection's anchor, as far as
// they are joined. None unless the anchor is a wall.
std::vector<TileEntity*> Next(const BuildingSelection& selection);

}  // namespace AutoMultiSelector
}  // namespace vorn
