// Its environment, its loggers and the echo.
#include "messages/ap/system.h"

#include "messages/ap/codes/system.h"
#include "messages/ap/target_log.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

void SetVariable(Phone& phone, const ap::FT_SYSENV_REQ& request, ap::FT_SYSENV_CNF&) {
  const SYSENV_SET_REQ& variable = request.cmd.sysenv_set_req;
  phone.ap.sysenv[TextIn(variable.name)] = TextIn(variable.value);
}

void GetVariable(Phone& phone, const ap::FT_SYSENV_REQ& request, ap::FT_SYSENV_CNF& answer) {
  const auto found = phone.ap.sysenv.find(TextIn(request.cmd.sysenv_get_req.name));
  answer.status = found == phone.ap.sysenv.end();
  if (answer.status == 0) CopyText(found->second, answer.result.sysenv_get_cnf.value);
}

void Property(Phone& phone, const ap::FT_BUILD_PROP_REQ& request, ap::FT_BUILD_PROP_CNF& answer) {
  const std::string tag = TextIn(request.tag);
  if (tag == "ro.build.display.id") {
    CopyText(phone.ap.software_version, answer.content);
  } else if (tag == "ro.config.notification_sound") {
    CopyText("chime.ogg", answer.content);
  } else {
    answer.status = 1;
  }
}

void DatabasePath(Phone&, const ap::FT_APDB_REQ&, ap::FT_APDB_CNF& answer) {
  CopyText("/vendor/etc/apdb", answer.result.query_apdbpath_cnf.apdb_path);
}

void Echo(Phone&, const Message& request, Message* answer) {
  if (!request.peer.empty()) answer->SetPayload(request.Payload());
}

std::string Field(std::string text, std::size_t size) {
  text.resize(size);
  return text;
}
std::string Word(std::size_t number) { return {reinterpret_cast<const char*>(&number), 4}; }
std::string Section(const std::string& type, const std::string& name, const std::string& content) {
  return Field(type + "_start", 16) + Word(1) + Field(name, 64) + Word(content.size()) + content +
         Field(type + "_end", 16);
}

void Loggers(Phone& phone, const ap::FT_TARGETLOG_CTRL_REQ& request,
             ap::FT_TARGETLOG_CTRL_CNF& answer) {
  constexpr char kArchive[] = "/data/logs.bin";
  switch (request.type) {
    case ap::FT_MDLOGGER_OP_SWITCH_TYPE:
      phone.ap.modem_logger_action = request.cmd.mdlogger_ctrl_req.action;
      break;
    case ap::FT_MDLOGGER_OP_QUERY_STATUS:
      answer.result.mdlogger_status_cnf.status = phone.ap.modem_logger_action;
      break;
    case ap::FT_MDLOGGER_OP_QUERY_NORMALLOG_PATH:
    case ap::FT_MDLOGGER_OP_QUERY_EELOG_PATH:
      CopyText("/data/mdlog", answer.result.mdlogger_logpath_cnf.path);
      break;
    case ap::FT_MOBILELOG_OP_QUERY_LOG_PATH:
      CopyText("/data/mobilelog", answer.result.mobilelog_logpath_cnf.path);
      break;
    case ap::FT_TARGETLOG_OP_PULL:
      phone.ap.files[kArchive] = Section("mdlog", "modem.log", "the modem is ready\n") +
                                 Section("mobilelog", "main.log", "the phone is in test mode\n");
      break;
    case ap::FT_TARGETLOG_OP_PULLING_STATUS:
      answer.result.targetlog_pulling_status_cnf.status = phone.ap.files.contains(kArchive);
      break;
  }
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_SYSENV_REQ, ap::FT_SYSENV_SET, Structs<SetVariable>},
    {ap_id::FT_SYSENV_REQ, ap::FT_SYSENV_GET, Structs<GetVariable>},
    {ap_id::FT_BUILD_PROP_REQ, {}, Structs<Property>},
    {ap_id::FT_APDB_REQ, {}, Structs<DatabasePath>},
    {ap_id::FT_SPECIALTEST_REQ, {}, Echo},
    {ap_id::FT_CUSTOMER_REQ, {}, Echo},
    {ap_id::FT_TARGETLOG_CTRL_REQ, {}, Structs<Loggers>},
    {ap_id::FT_TARGETCLOCK_REQ, ap::FT_CLOCK_SET, Confirm},
};

}  // namespace

std::span<const ApBehaviour> ApSystemBehaviours() { return kBehaviours; }

}  // namespace simulator
