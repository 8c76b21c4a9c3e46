// Where each building that an edit has touched stood before, and where the server believes it. From
// that come the way back, and the moves to report. It goes by ids, which outlast an upgrade and the
// inventory.
#pragma once

#include <cstddef>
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

  // How many stand elsewhere than before. Those in the inventory stand nowhere.
  int32_t CountMoved() const;
  // The moves since the last time, which the server is to be told now.
  std::vector<model::MoveBuildingTO> TakeMoves();

  // Puts all down where they stood before, which may leave moves to take. Newcomers, and one whose
  // place is taken for good, get the nearest free one instead.
  void Revert();
  // The same for a written base. In it newcomers come last, and are those from the result on.
  size_t RevertIn(std::vector<config::LayoutEntity>& entities) const;
  void Clear() { entries_.clear(); }

 private:
  struct Entry {
    int32_t id;
    Vector2 start, reported;  // top-left corners [tiles]
    bool newcomer;
  };

  void Note(const TileEntity& building, bool newcomer);
  TileEntity* FindIfAwayFrom(Vector2 corner, const Entry& entry) const;

  TileWorld& world_;
  std::vector<Entry> entries_;  // in the order in which they were first touched
};

}  // namespace vorn
