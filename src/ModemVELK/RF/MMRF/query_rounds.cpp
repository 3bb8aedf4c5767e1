#include "ModemVELK/RF/MMRF/query_rounds.h"

#include <string>
#include <utility>

#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_queries.h"

namespace {

constexpr int kMostRounds = 8;
constexpr std::size_t kWord = sizeof(std::uint32_t);

std::string RequestOf(MMTST_RAT_E rat, const ItemMask& asked, std::size_t mask_words) {
  return std::string(BytesOf(rat)).append(BytesOf(WordsOf(asked)).substr(0, mask_words * kWord));
}

// A target may know fewer items than we do, so its answer need only reach the slots that it uses.
VELK_RESULT StoreItems(Exchange& exchange, const QueryRules& rules, const ItemMask& told,
                       std::span<const QueryItem> items) {
  const std::string_view param = exchange.answer().param();
  std::vector<std::pair<const QueryItem*, std::string_view>> found;
  return exchange
      .GetData([&](AnswerData& data) {
        modem::MMTST_Dynamic_Size_Elm_T slot;
        std::size_t slot_end = rules.mask_words * kWord;
        for (std::size_t n = 0; n < items.size(); ++n) {
          if (told[n] || !rules.without_slot[n]) slot_end += sizeof slot;
          if (!told[n]) continue;
          if (slot_end > param.size()) return data.Fail(RefuseParam(exchange, slot_end));
          std::memcpy(&slot, param.data() + slot_end - sizeof slot, sizeof slot);
          const std::size_t count = items[n].is_block ? 1 : slot.entry_cnt;
          found.emplace_back(&items[n],
                             EntriesAt(data, slot.mem_offset, count, items[n].entry.size));
        }
      })
      .Then([&] {
        for (const auto& [item, entries] : found) {
          const auto& [name, size] = item->entry;
          if (exchange.NeedOurLayout({.name = name, .count = entries.size() / size})) return;
          item->store(exchange, entries);
        }
      });
}

}  // namespace

ItemMask MaskOf(std::span<const std::uint32_t, 4> words) {
  ItemMask mask;
  for (std::size_t i = 0; i < words.size(); ++i) mask |= ItemMask(words[i]) << 32 * i;
  return mask;
}

MaskWords WordsOf(const ItemMask& mask) {
  MaskWords words;
  for (std::size_t i = 0; i < words.size(); ++i) {
    words[i] = (mask >> 32 * i & ItemMask(UINT32_MAX)).to_ulong();
  }
  return words;
}

VELK_RESULT QueryInRounds(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, MMTST_RAT_E rat,
                          const ItemMask& wanted, const QueryRules& rules,
                          std::span<const QueryItem> items) {
  ItemMask assembled;
  for (int round = 0; round < kMostRounds; ++round) {
    const ItemMask asked = rules.narrows ? wanted & ~assembled : wanted;
    Exchange exchange(call, VELK_MMRF_TRANSACTION(rules.code));
    const bool may_be_lost = asked.any() && asked == rules.may_be_lost;
    exchange.PutParam(RequestOf(rat, asked, rules.mask_words)).Wait(Effective(ms_timeout));
    if (exchange == VELK_TIMEOUT && may_be_lost) exchange.Retry().Wait(Effective(ms_timeout));
    if (exchange != VELK_SUCCESS) {
      if (exchange == VELK_CANCELED || !may_be_lost) return exchange;
      exchange.trace().Warning().Print("%s(): SendCommand fail! Split band info might be lost.",
                                       call.function());
      if (rules.lost != nullptr) *rules.lost = true;
      return VELK_SUCCESS;
    }

    MaskWords words{};
    if (exchange.GetParam(std::span(words).first(rules.read_words))) return exchange;
    const ItemMask told = MaskOf(words);
    if (rules.ends_without_news && (told & ~assembled).none()) {
      exchange.trace().Info().Print(
          "req_bit[%x], cnf_bit[%x], assem_bit[%x] => no more new cnf_bit", WordsOf(asked)[0],
          words[0], WordsOf(assembled)[0]);
      return VELK_SUCCESS;
    }
    assembled |= told;
    if (const auto line = exchange.trace().Info()) {
      rules.trace_round(line, {round, asked, told, assembled});
    }
    if (const VELK_RESULT result = StoreItems(exchange, rules, told, items)) return result;
    if (assembled == wanted) return VELK_SUCCESS;
  }
  return VELK_INVALID_ARGUMENTS;
}

void TraceWholeMaskRound(const HandleTrace::Line& line, const QueryRound& round) {
  line.Print("req_bit[%x], cnf_bit[%x], assem_bit[%x]", WordsOf(round.asked)[0],
             WordsOf(round.told)[0], WordsOf(round.assembled)[0]);
}

void TraceQueryRequest(const HandleTrace& trace, MMTST_RAT_E rat, const ItemMask& wanted) {
  const auto line = trace.Info();
  if (!line) return;
  const std::string dashes(76, '-');
  const MaskWords words = WordsOf(wanted);
  line.Print("%s", dashes.c_str());
  line.Print("         RAT: %3s, req_bit: %8x, %8x, %8x, %8x          ", RatName(rat), words[0],
             words[1], words[2], words[3]);
  line.Print("%s", dashes.c_str());
}
