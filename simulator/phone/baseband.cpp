// Registers and measurements.
#include "messages/modem/baseband.h"
#include "messages/modem/codes/message_ids.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

// The member pointer picks the map, so one function serves both kinds of register. It looks up
// with find, so reading an address that was never written gives 0 and adds no entry.
template <auto registers>
void Read(Phone& phone, const modem::FT_REG_READ& request, modem::FT_REG_READ_CNF& answer) {
  const auto found = (phone.*registers).find(request.addr);
  answer.value = found == (phone.*registers).end() ? 0 : found->second;
}

// Sets nothing in the answer, which Structs hands back with the values it had.
template <auto registers>
void Write(Phone& phone, const modem::FT_REG_WRITE& request, modem::FT_REG_WRITE_CNF&) {
  (phone.*registers)[request.addr] = request.value;
}

void Measure(Phone& phone, const modem::FT_ADC_GETMEADATA& request,
             modem::FT_ADC_GETMEADATA_CNF& answer) {
  // The sum of Meacount equal measurements, not their mean: a reading of 400 taken 5 times gives
  // 2000.
  answer.value = phone.adc[request.channel] * request.Meacount;
}

constexpr Behaviour kBehaviours[] = {
    {modem_id::FT_REG_READ, Structs<Read<&Phone::registers>>},
    {modem_id::FT_REG_WRITE, Structs<Write<&Phone::registers>>},
    {modem_id::FT_ADC_GETMEADATA, Structs<Measure>},
    {modem_id::FT_PMIC_REG_READ, Structs<Read<&Phone::pmic_registers>>},
    {modem_id::FT_PMIC_REG_WRITE, Structs<Write<&Phone::pmic_registers>>},
};

}  // namespace

std::span<const Behaviour> BasebandBehaviours() { return kBehaviours; }

}  // namespace simulator
