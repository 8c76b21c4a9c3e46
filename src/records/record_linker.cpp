// Finds what the references of a record point at.
#include <fmt/format.h>

#include <string>
#include <vector>

#include "records/id_index.h"
#include "records/record.h"
#include "records/record_access.h"

namespace veskel {
namespace {

// Turns the ids in a record into pointers by looking them up in the indexes of the databases that
// the root knows. LinkFields first indexes the record's own tables, then resolves its references
// and goes down into nested records with the same steps. A database has to be indexed before
// anything that refers to it is linked, because a lookup reads the index as it stands. The root is
// held by reference and must outlive the linker.
class Linker {
 public:
  explicit Linker(const VeskelRoot& root) : root_(root) {}

  void LinkFields(const RecordType& type, char* record) {
    // The indexes come first, since records of a database may refer to its own tables.
    for (const Table& table : type.tables) BuildIndex(table, record);
    LinkOwnFields(type, record);
    if (type.base) LinkOwnFields(*type.base, record);
  }

 private:
  static void BuildIndex(const Table& table, char* database) {
    const RecordType& type = *table.list->record;
    const List list = ViewList(database + table.list->offset);
    const size_t stride = StrideOf(type);
    auto& index = At<IdIndex>(database, table.indexOffset);
    index.Reset(list.Size(stride));
    for (char* element = list.begin; element != list.end; element += stride) {
      // The index is given the address of the record, which for a plain type lies inside the
      // vector. Growing the list later can move the records, so the database must then be linked
      // again.
      const char* record =
          type.IsFamily() ? static_cast<const char*>(BoxedRecord(element)) : element;
      if (record) index.Add(At<std::string>(record, type.idOffset), record);
    }
  }

  void LinkOwnFields(const RecordType& type, char* record) {
    for (const Reference& reference : type.references) Resolve(type, reference, record);
    for (const Field& field : type.fields) {
      // Whatever lies below a field without this flag is not visited, so references there stay
      // unresolved.
      if (!field.Is(Field::Links)) continue;
      if (field.form == Form::Base) {
        LinkOwnFields(*field.record, record);
      } else if (field.Is(Field::Repeated)) {
        LinkRecords(field, record);
      } else if (void* nested = BoxedRecord(record + field.offset)) {
        LinkNested(*field.record, nested);
      }
    }
  }

  void LinkRecords(const Field& field, char* record) {
    const List list = ViewList(record + field.offset);
    const RecordType& type = *field.record;
    const size_t stride = StrideOf(type);
    for (char* element = list.begin; element != list.end; element += stride) {
      if (!type.IsFamily()) {
        LinkFields(type, element);
      } else if (void* nested = BoxedRecord(element)) {
        LinkNested(type, nested);
      }
    }
  }

  void LinkNested(const RecordType& type, void* record) {
    // With a database of this type in the root, references resolve to that one, even those inside
    // the nested database, whose own indexes are still built.
    if (type.tables.empty() || root_.Find(type)) {
      LinkFields(KindOf(type, record), static_cast<char*>(record));
      return;
    }
    // A database that travels inside a message may refer to its own tables.
    VeskelRoot withItself = root_;
    // Only the copy of the root learns of the nested database, so records outside it don't see its
    // tables. The copy may go afterwards, as the references keep pointers to records, not to the
    // root.
    withItself.Register(type, record);
    Linker(withItself).LinkFields(type, static_cast<char*>(record));
  }

  void Resolve(const RecordType& type, const Reference& reference, char* record) {
    if (!reference.isList) {
      const auto& id = At<std::string>(record, reference.idOffset);
      // An empty id means no target and needs no database, so it can't throw NoTableError.
      At<const void*>(record, reference.targetOffset) =
          id.empty() ? nullptr : Find(type, reference, id);
      return;
    }
    const auto& ids = At<std::vector<std::string>>(record, reference.idOffset);
    auto& targets = At<std::vector<const void*>>(record, reference.targetOffset);
    // Targets match the ids by position: three ids give three targets. Empty ids in a list are
    // looked up too, so they do need the database.
    targets.resize(ids.size());
    for (size_t i = 0; i < ids.size(); ++i) targets[i] = Find(type, reference, ids[i]);
  }

  const void* Find(const RecordType& type, const Reference& reference, const std::string& id) {
    const void* database = root_.Find(*reference.database);
    if (!database) {
      // References resolved before this point keep their new targets, so a record may be left
      // partly linked.
      throw NoTableError(fmt::format(
          "Database '{}' not found in VeskelRoot[{}], ensure database is registered to root for {}",
          reference.database->name, fmt::ptr(&root_), type.name));
    }
    const Table& table = reference.database->tables[reference.table];
    return At<IdIndex>(static_cast<const char*>(database), table.indexOffset).Find(id);
  }

  const VeskelRoot& root_;
};

}  // namespace

// The type must be the record's actual kind, since only nested records are asked for theirs.
void LinkRecord(const RecordType& type, void* record, const VeskelRoot& root) {
  Linker(root).LinkFields(type, static_cast<char*>(record));
}

}  // namespace veskel
