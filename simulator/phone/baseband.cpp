// Registers and measurements.
#include "messages/modem/baseband.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

template <auto registers>
void Read(Phone& phone, const modem::FT_REG_READ& request, modem::FT_REG_READ_CNF& answer) {
  const auto found = (phone.*registers).find(request.addr);
  answer.value = found == (phone.*registers).end() ? 0 : found->second;
}

template <auto registers>
void Write(Phone& phone, const modem::FT_REG_WRITE& request, modem::FT_REG_WRITE_CNF&) {
  (phone.*registers)[request.addr] = request.value;
}

void Measure(Phone& phone, const modem::FT_ADC_GETMEADATA& request,
             modem::FT_ADC_GETMEADATA_CNF& answer) {
  answer.value = phone.adc[request.channel] * request.Meacount;
}

constexpr Behaviour kBehaviours[] = {
    {2, Structs<Read<&Phone::registers>>},
    {4, Structs<Write<&Phone::registers>>},
    {6, Structs<Measure>},
    {63, Structs<Read<&Phone::pmic_registers>>},
    {65, Structs<Write<&Phone::pmic_registers>>},
};

}  // namespace

std::span<const Behaviour> BasebandBehaviours() { return kBehaviours; }

}  // namespace simulator
