// A library that answers a modem's challenge, as a user might install it: the response is the
// challenge, over and over.
#include "sla_challenge.h"

#include <vector>

extern "C" {

ChallengeScript challenge_script;

int SLA_Challenge_Get_Version(std::uint32_t* a, std::uint32_t* b, std::uint32_t* c,
                              std::uint32_t* d) {
  *a = 1, *b = 2, *c = 3, *d = 4;
  return 0;
}

int SLA_Feature_Config() { return challenge_script.feature; }

int MD_SLA_Challenge_Get_Method() { return challenge_script.method; }

int MD_SLA_Challenge(std::uint8_t*, std::uint8_t* rand_num, std::uint32_t rand_num_len,
                     std::uint8_t** response, std::uint32_t* length) {
  static std::vector<std::uint8_t> bytes;
  bytes.resize(challenge_script.length);
  for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = rand_num[i % rand_num_len];
  *response = bytes.data();
  *length = static_cast<std::uint32_t>(bytes.size());
  ++challenge_script.open;
  return 0;
}
int MD_SLA_Challenge_END(std::uint8_t*, std::uint8_t*) {
  --challenge_script.open;
  return 0;
}

int MD_SLA_Challenge_Custom(std::uint8_t* cust_para, std::uint8_t* rand_num,
                            std::uint32_t rand_num_len, std::uint8_t** response,
                            std::uint32_t* length) {
  return MD_SLA_Challenge(cust_para, rand_num, rand_num_len, response, length);
}
int MD_SLA_Challenge_Custom_END(std::uint8_t* cust_para, std::uint8_t* response) {
  return MD_SLA_Challenge_END(cust_para, response);
}

}  // extern "C"
