// The data of DPD and ET from V8 on: items that a bitmap selects, in an area of the caller's.
#pragma once

#include <cstdint>
#include <span>

#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_blocks.h"

// Item n has bit n, and entries of kind n.
using ItemKinds = std::span<const EntryKind>;
using ItemSlots = std::span<modem::MMTST_Dynamic_Size_Elm_T>;

// The start of the area is the data, as far as the selected items reach when they follow each
// other. `slots` get where the caller has put each. Without slots he has them in the order of their
// bits.
VELK_RESULT PutItems(Exchange& exchange, ItemKinds kinds, std::uint32_t bitmap,
                     std::string_view area, std::span<const MMRfTestDataItem> items,
                     ItemSlots slots = {});

// All selected items, or none, go to those places of the area that they have in the data.
VELK_RESULT GetItems(Exchange& exchange, ItemKinds kinds, std::uint32_t bitmap, ItemSlots slots,
                     std::span<char> area, std::span<MMRfTestDataItem> items);

// What a read asks for.
struct ItemsEcho {
  std::uint32_t bitmap, num_of_bw;
};
// False, with a line in the trace, unless the answer repeats it. `what` is "dpd" or "et".
bool RepeatsSelection(const Exchange& exchange, const char* what, ItemsEcho asked, ItemsEcho told);

// --- Whole commands. `Param` and `Told` are the messages, which have a slot for each kind.

template <class Param, class Request, class Data, class Result, std::size_t kKinds>
VELK_RESULT WriteItems(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, std::uint32_t code,
                       const EntryKind (&kinds)[kKinds], const Request* req, const Data* data,
                       Result* cnf) {
  static_assert(std::size(Param().items) == kKinds &&
                sizeof data->items == kKinds * sizeof data->items[0]);
  Param param{};
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(req, data, cnf)
      .Then([&](Exchange& exchange) {
        const auto& [is_last_cmd, is_write_to_nvram, rat_idx, bitmap] = param.head = *req;
        return PutItems(exchange, kinds, bitmap, BytesOf(data->data), data->items, param.items);
      })
      .PutParam(&param)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

template <class Told, class Request, class Blocks, class Result, class Data, std::size_t kKinds>
VELK_RESULT ReadItems(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, std::uint32_t code,
                      const char* what, const EntryKind (&kinds)[kKinds], const Request* req,
                      const Blocks* blocks, Result* cnf, Data* data) {
  static_assert(std::size(Told().items) == kKinds &&
                sizeof data->items == kKinds * sizeof data->items[0]);
  Told told;
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(blocks, cnf, data)
      .PutParam(req)
      .Then([&](Exchange& exchange) { return PutList(exchange, blocks->bw_info, blocks->count); })
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .Then([&](Exchange& exchange) {
        const auto& [is_last_cmd, is_write_to_nvram, rat_idx, bitmap, num_of_bw] = *req;
        // The caller's record is the beginning of the answer.
        const auto head = RecordIn<Result>(BytesOf(told));
        const auto& [told_rat, told_bitmap, told_info] = head;
        auto& [cnf_rat, cnf_bitmap, cnf_info] = *cnf;
        cnf_rat = told_rat;
        cnf_bitmap = told_bitmap;
        cnf_info = told_info;
        if (!RepeatsSelection(exchange, what, {bitmap, num_of_bw},
                              {told_bitmap, told_info.num_of_bw}))
          return VELK_FAILED;
        return GetItems(exchange, kinds, bitmap, told.items, Room(data->data, sizeof data->data),
                        data->items);
      });
}

template <class Request, class Data, class Result, std::size_t kKinds>
VELK_RESULT WriteCandidates(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                            std::uint32_t code, const EntryKind (&kinds)[kKinds],
                            const Request* req, const Data* data, Result* cnf,
                            const char* shown_as) {
  static_assert(sizeof data->items == kKinds * sizeof data->items[0]);
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(data, cnf)
      .PutParam(req)
      .Then([&](Exchange& exchange) {
        return PutItems(exchange, kinds, req->candidate_bitmap, BytesOf(data->data), data->items);
      })
      .Wait(Effective(ms_timeout))
      .GetParam(cnf, {shown_as});
}

// A calibration of the blocks in a list.
template <class Request, class Blocks, class Result>
VELK_RESULT StartCalibration(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                             std::uint32_t code, const Request* req, const Blocks* blocks,
                             Result* cnf, const ShownAs& shown = {}) {
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(blocks, cnf)
      .PutParam(req)
      .Then([&](Exchange& exchange) { return PutList(exchange, blocks->bw_info, blocks->count); })
      .Wait(Effective(ms_timeout))
      .GetParam(cnf, shown);
}
