#include "support/sweep.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

#include "VelkHandle/family.h"

namespace {

using simulator::Message;
using simulator::Place;

std::size_t ParamOffset(const Message& message) {
  return simulator::FindPlace(*message.Layout(), "param").offset;
}

bool IsInMessage(const SweptRecord& record) {
  return record.way == SweptRecord::kByNames || record.way == SweptRecord::kParam;
}

// Visits the numbers of a record that travels by names, each with its place in the message or in
// the data after it.
void ForEachPlace(SweptRecord& record, const records::Record& layout,
                  const std::function<void(const RecordNumber&, const Place&)>& visit) {
  const std::string root = record.path.empty() ? "" : record.path + ".";
  ForEachNumber(*record.description, record.numbers.data(), record.arms,
                [&](const RecordNumber& number) {
                  const bool is_ignored = std::ranges::any_of(record.ignored, [&](auto& path) {
                    return number.path == path || number.path.starts_with(path + ".") ||
                           number.path.starts_with(path + "[");
                  });
                  if (!is_ignored) visit(number, simulator::FindPlace(layout, root + number.path));
                });
}

// Of two widths the narrower one must hold the number, whatever the signs.
void Narrow(const RecordNumber& number, const Place& place) {
  if (place.size == number.member.size) return;
  const std::size_t size = std::min<std::size_t>(place.size, number.member.size);
  std::memset(number.data + size, 0, number.member.size - size);
  if (number.member.kind == records::Kind::kSigned || place.is_signed) {
    number.data[size - 1] &= 0x7F;
  }
}

void Invent(SweptRecord& record, const records::Record* layout, std::uint32_t first) {
  record.numbers.resize(record.size);
  if (record.description != nullptr) {
    FillDistinct(*record.description, record.numbers.data(), first, record.arms);
    ForEachPlace(record, *layout, Narrow);
  } else {
    for (std::size_t i = 0; i < record.size; ++i) {
      record.numbers[i] = static_cast<char>(first + 7 * i + i / 256);
    }
  }
  if (record.adjust) record.adjust(record.numbers.data());
  record.callers = record.is_sent ? record.numbers : std::vector<char>(record.size);
}

void Tell(SweptRecord& record, const records::Record* layout, Message* answer) {
  std::string bytes = IsInMessage(record) ? answer->local : std::string(answer->Payload());
  if (record.description != nullptr) {
    bytes.resize(std::max<std::size_t>(bytes.size(), layout->size));
    ForEachPlace(record, *layout, [&](const RecordNumber& number, const Place& place) {
      std::memset(bytes.data() + place.offset, 0, place.size);
      std::memcpy(bytes.data() + place.offset, number.data,
                  std::min<std::size_t>(place.size, number.member.size));
    });
  } else {
    bytes.resize(IsInMessage(record) ? ParamOffset(*answer) : 0);
    bytes.append(record.numbers.data(), record.size);
  }
  if (IsInMessage(record)) {
    answer->local = bytes;
  } else {
    answer->SetPayload(bytes);
  }
}

void ExpectSameBytes(std::string_view got, const SweptRecord& record) {
  ASSERT_EQ(got.size(), record.size);
  const std::size_t same = std::ranges::mismatch(got, record.numbers).in1 - got.begin();
  EXPECT_EQ(same, record.size) << "the first byte that differs";
}

void ExpectSameNumber(const RecordNumber& number, const char* got, std::size_t size) {
  std::uint64_t wanted_value = 0, got_value = 0;
  std::memcpy(&wanted_value, number.data, std::min<std::size_t>(size, number.member.size));
  std::memcpy(&got_value, got, std::min<std::size_t>(size, number.member.size));
  EXPECT_EQ(got_value, wanted_value) << number.path;
}

void ExpectSent(SweptRecord& record, const records::Record* layout, const Message& request) {
  const std::string_view bytes = IsInMessage(record) ? request.local : request.Payload();
  if (record.description == nullptr) {
    std::string_view raw = bytes.substr(IsInMessage(record) ? ParamOffset(request) : 0);
    // Some families pad the message to its whole length.
    if (IsInMessage(record) && bytes.size() == request.Layout()->size &&
        raw.find_first_not_of('\0', record.size) == raw.npos) {
      raw = raw.substr(0, record.size);
    }
    return ExpectSameBytes(raw, record);
  }
  ForEachPlace(record, *layout, [&](const RecordNumber& number, const Place& place) {
    ASSERT_LE(place.offset + place.size, bytes.size()) << number.path;
    ExpectSameNumber(number, bytes.data() + place.offset, place.size);
  });
}

void ExpectGot(SweptRecord& record, const records::Record* layout) {
  if (record.description == nullptr) {
    return ExpectSameBytes({record.callers.data(), record.size}, record);
  }
  ForEachPlace(record, *layout, [&](const RecordNumber& number, const Place&) {
    ExpectSameNumber(number, record.callers.data() + (number.data - record.numbers.data()),
                     number.member.size);
  });
}

}  // namespace

void Sweep::ExpectSupportRow(const Command& command) const {
  int rows = 0;
  for (const Family* family : Families()) {
    for (const SupportRow& row : family->support) {
      if (row.function != command.function) continue;
      ++rows;
      EXPECT_EQ(row.message_id, request_) << command.function;
      EXPECT_EQ(row.operation, command.code) << command.function;
    }
  }
  EXPECT_EQ(rows, command.has_support_row ? 1 : 0) << "support rows of " << command.function;
}

Message Sweep::Run(const Command& command, const std::vector<SweptRecord*>& swept,
                   const std::function<VELK_RESULT()>& call) const {
  SCOPED_TRACE(command.function);
  const simulator::Exchange& exchange = *simulator::FindExchange(processor_, request_);
  const auto layout_of = [&](const SweptRecord& record) -> const records::Record* {
    if (record.description == nullptr) return nullptr;
    const std::string_view message = record.is_sent ? exchange.request_name : exchange.answer_name;
    return &simulator::GetLayout(processor_, IsInMessage(record) ? message : record.struct_name);
  };

  // The phone's thread gets copies: it may answer when this call is long gone.
  std::vector<std::pair<SweptRecord, const records::Record*>> told;
  std::uint32_t first = 0x11;
  for (SweptRecord* record : swept) {
    Invent(*record, layout_of(*record), first += 0x4A);
    if (!record->is_sent) told.emplace_back(*record, layout_of(*record));
  }
  if (!told.empty()) {
    target_.On(request_, command.code, processor_).Do([told](auto&, auto& answer) mutable {
      for (auto& [record, layout] : told) Tell(record, layout, &answer.message);
    });
  }

  target_.ForgetRequests();
  EXPECT_EQ(call(), VELK_SUCCESS);
  ExpectSupportRow(command);
  const Message request = target_.WaitForRequest(request_, command.code, 1, processor_);
  for (SweptRecord* record : swept) {
    if (record->is_sent) {
      ExpectSent(*record, layout_of(*record), request);
    } else {
      ExpectGot(*record, layout_of(*record));
    }
  }
  const auto sends_data = [](auto* record) { return record->is_sent && !IsInMessage(*record); };
  const auto sends_param = [](auto* record) { return record->way == SweptRecord::kParam; };
  if (std::ranges::any_of(swept, sends_param) && std::ranges::none_of(swept, sends_data)) {
    EXPECT_EQ(request.peer, "");
  }
  return request;
}
