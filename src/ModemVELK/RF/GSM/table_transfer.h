// Calibration tables of the GSM radio, of which one message carries any choice.
//
// They come in types. For each type the message has a bitmap that says which tables there are,
// their count, and the offset at which they stand behind each other in the data after it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>

#include "VelkHandle/exchange.h"

struct TableType {
  const char* name;  // with which its members in the messages begin
  const char* struct_name;
  // For each table of the caller's record; 0 for one that never travels. A type with a single
  // table takes any bitmap but 0 for it.
  std::span<const std::uint16_t> bits;
  const char* name_in_write = name;
  // A read has a result in the place of each table, not one for each that it counts.
  bool has_results_by_bitmap = false;

  bool Has(std::uint16_t bitmap, std::size_t table) const;
  std::uint16_t Count(std::uint16_t bitmap) const;
  // Of a flag for each table.
  std::uint16_t BitmapOf(std::span<const std::uint8_t> flags) const;
  void SetFlags(std::uint16_t bitmap, std::span<std::uint8_t> flags) const;
};

// Those of the receiver, or those of the transmitter.
struct TableSet {
  const char* write;  // the member of "param", in both messages
  const char* read;
  const char* upper;  // "TX" or "RX", as it stands in names
  const char* lower;
  std::span<const TableType> types;
};

// --- Writing

void PutTablesHeader(Exchange& exchange, RequestData& data, const TableSet& set,
                     const TableType& type, std::uint16_t bitmap);

// Call it for each type in turn. `tables` are as many as the type has bits.
template <class Table>
void PutTables(Exchange& exchange, RequestData& data, const TableSet& set, const TableType& type,
               std::uint16_t bitmap, const Table* tables) {
  PutTablesHeader(exchange, data, set, type, bitmap);
  for (std::size_t i = 0; i < type.bits.size(); ++i) {
    if (type.Has(bitmap, i)) data.Append(type.struct_name, tables[i]);
  }
}

VELK_RESULT ExpectTablesWritten(const Exchange& exchange, const TableSet& set);

// --- Reading

// A bitmap for each type.
VELK_RESULT AskForTables(Exchange& exchange, const TableSet& set,
                         std::span<const std::uint16_t> bitmaps);
VELK_RESULT ExpectTablesRead(const Exchange& exchange, const TableSet& set);

struct TablesHeader {
  std::uint16_t count, offset, bitmap;
};
TablesHeader GetTablesHeader(const Exchange& exchange, AnswerData& data, const TableSet& set,
                             const TableType& type);

// Answers the bitmap of the tables that there are.
template <class Table>
std::uint16_t GetTables(const Exchange& exchange, AnswerData& data, const TableSet& set,
                        const TableType& type, Table* tables) {
  const TablesHeader header = GetTablesHeader(exchange, data, set, type);
  // Whatever the bitmap says: a tool would take the zeros for a table, and write them back.
  if (header.count == 0) return 0;
  std::size_t offset = header.offset;
  for (std::size_t i = 0; i < type.bits.size(); ++i) {
    if (type.Has(header.bitmap, i))
      offset = data.Rows(type.struct_name, offset, 1, std::span(tables + i, 1));
  }
  return header.bitmap;
}
