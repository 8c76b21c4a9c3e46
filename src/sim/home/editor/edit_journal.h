// Where the server believes each building that an edit has touched. From that come the moves to
// report, and the way back. It goes by ids, which outlast an upgrade and the inventory.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/math/vector2.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;
class TileWorld;

class EditJournal {
 public:
  explicit EditJournal(TileWorld& world) : world_(world) {}

  // Before it leaves its place. Only the first time counts, and never for a placeholder.
  void NoteStart(const TileEntity& building);
  // It was bought or won during the edit: it stays after a cancel, and makes way for the others.
  void NoteNewcomer(const TileEntity& building);

  // How many stand elsewhere. Those in the inventory stand nowhere.
  int32_t CountMoved() const;
  // Their moves, which the server is to be told now: the present places are their starts hereafter.
  std::vector<model::MoveBuildingTO> TakeMoves();

  // Puts all down at their starts. Newcomers, and one whose start is taken for good, get the
  // nearest free place instead, which leaves moves to take.
  void Revert();
  void Clear() { entries_.clear(); }

 private:
  struct Entry {
    int32_t id;
    Vector2 start;  // the top-left corner [tiles]
    bool newcomer;
  };

  void Note(const TileEntity& building, bool newcomer);
  TileEntity* FindIfMoved(const Entry& entry) const;

  TileWorld& world_;
  std::vector<Entry> entries_;  // in the order in which they were first touched
};

}  // namespace vorn
