/*
 * Describes a record type by rows of key, byte offset and type, and uses them to read and write
 * its records as JSON. Field, Fields, Local and AddSetter measure offsets against a sample object;
 * Check then looks for undescribed members and lets go of the sample, so it must come last. Read
 * and Write add the offsets to the address of the record they are given.
 */
#include "engine/value/json/ModelTable.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <dlfcn.h>
#include <stdexcept>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

/// Whether the bytes hold the address of a class's table of virtual functions.
bool IsTablePointer(const char* at) {
  // Copied out, since these bytes needn't hold a pointer at all. dladdr finds only addresses
  // inside the program or its loaded libraries, so one on the heap doesn't count.
  const void* address;
  std::memcpy(&address, at, sizeof address);
  Dl_info info;
  return address && dladdr(address, &info) != 0;
}

}  // namespace

void ModelTable::Field(std::string_view key, Member member) {
  rows.push_back({std::string(key), OffsetOf(member.at), member.type, nullptr});
}

void ModelTable::Fields(std::string_view names, std::initializer_list<Member> members) {
  const auto keys = Split(names, ",");
  for (std::size_t i = 0; i < members.size(); ++i) {
    // There must be a name for each member, and none may be blank. "handId" becomes the key
    // "HandId".
    std::string key(Trim(keys[i]));
    key[0] = ToUpper(key.substr(0, 1))[0];
    Field(key, members.begin()[i]);
  }
}

void ModelTable::Local(std::initializer_list<LocalMember> members) {
  // Kept apart from the rows: Check counts these members as described, while Read and Write don't
  // see them.
  for (const LocalMember& member : members) local.push_back({"", OffsetOf(member.at), member.type, nullptr});
}

void ModelTable::AddSetter(std::string_view key, void* record, std::function<void(const Json&, void*)> set) {
  // Without a type, the row is read through its setter, skipped by Write and not counted by Check.
  rows.push_back({std::string(key), OffsetOf(record), nullptr, std::move(set)});
}

std::size_t ModelTable::OffsetOf(const void* member) const {
  const auto offset = std::size_t(static_cast<const char*>(member) - sample);
  // An address before the sample wraps round to a huge offset, so one comparison covers both
  // sides.
  if (offset >= size) throw std::logic_error("A record can describe only its own members");
  return offset;
}

/// Looks for gaps between the members that alignment can't explain: something has been forgotten there.
void ModelTable::Check(std::string_view function, bool polymorphic) {
  std::vector<Row> members = local;
  std::copy_if(rows.begin(), rows.end(), std::back_inserter(members),
               [](const Row& row) { return row.type; });
  std::sort(members.begin(), members.end(), [](const Row& a, const Row& b) { return a.offset < b.offset; });
  static constexpr Type NOTHING{};
  members.push_back({"the end", size, &NOTHING, nullptr});

  std::size_t end = 0;
  std::string before = "the beginning";
  for (const Row& member : members) {
    const std::size_t align = member.type == &NOTHING ? alignment : member.type->alignment;
    constexpr std::size_t WORD = sizeof(void*);
    for (; polymorphic; end += WORD) {
      // Steps over table pointers, of which several bases may bring several. The end is rounded up
      // to a whole word first, 12 to 16 with words of 8 bytes.
      const std::size_t word = (end + WORD - 1) / WORD * WORD;
      if (word + WORD > member.offset || !IsTablePointer(sample + word)) break;
      end = word;
    }
    // After an end of 4, a double at 8 is mere padding, as 8 < 4 + 8; an int at 8 leaves room for
    // another int, as 8 >= 4 + 4.
    if (member.offset >= end + align) {
      const std::string type(function.substr(function.find("T = ") + 4));
      throw std::logic_error("[" + type + " describes no member between " + before + " and " + member.key);
    }
    // A member may lie inside an earlier one, so the end must not move back.
    end = std::max(end, member.offset + member.type->size);
    before = member.key;
  }
  sample = nullptr;
  local.clear();
}

const ModelTable::Row* ModelTable::Find(std::string_view key, std::size_t guess) const {
  // Servers send the keys in the order in which they are declared.
  if (guess < rows.size() && rows[guess].key == key) return &rows[guess];
  for (const Row& row : rows)
    if (row.key == key) return &row;
  for (const Row& row : rows)
    if (EqualIgnoringCase(row.key, key)) return &row;
  return nullptr;
}

void ModelTable::Read(const Json& json, void* record) const {
  if (!json.Is(Json::Kind::Object)) Unexpected(json, "an object");
  std::size_t guess = 0;
  // Asked once a row, however often its key comes in other letter case.
  std::map<const Row*, bool> hasExactKey;
  for (const auto [key, value] : json.Members()) {
    const Row* row = Find(key, guess);
    if (!row) continue;
    if (row->key != key) {
      const auto [known, isNew] = hasExactKey.try_emplace(row);
      if (isNew) known->second = !json[row->key].Is(Json::Kind::None);
      // The exact key wins in either order: {"handid": 1, "HandId": 2} reads 2. It does so even
      // when its value is null.
      if (known->second) continue;
    }
    guess = std::size_t(row - rows.data()) + 1;
    if (!value.HasValue()) continue;
    try {
      char* const at = static_cast<char*>(record) + row->offset;
      row->type ? row->type->read(value, at) : row->set(value, at);
    } catch (const JsonError& error) {
      throw error.Below(row->key);
    }
  }
}

Json ModelTable::Write(const void* record) const {
  Json json = Json::Object();
  for (const Row& row : rows)
    if (row.type) json.Set(row.key, row.type->write(static_cast<const char*>(record) + row.offset));
  return json;
}

}  // namespace Velmora
