// The module for TST frames. It speaks to a modem or, as the owner of a tunnel's port, to the
// application processor and to the modems' virtual channels.
#pragma once

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/DutCommunication/frame_comm_base.h"
#include "Utilities/DutCommunication/virtual_channels.h"

class CVelkTstFrameCommModule : public IVelkFrameCommBase {
 public:
  // For a tunnel with the channels of its modems, else with null. A tunnel may lack the receiver:
  // what the application processor says is dropped then.
  CVelkTstFrameCommModule(const HandleTrace& trace, const CVelkDbParser& database,
                          FrameReceiver* receiver, VirtualChannels* tunnel = nullptr);
  ~CVelkTstFrameCommModule() override { Disconnect(); }

  // Data for a virtual channel, compressed or as they are.
  bool SendRequestMessageByTunneling(std::uint8_t channel, std::string_view data, bool compress);
  void Resynchronize() override;

 private:
  void TargetFrameRxHandler(std::uint16_t type, std::string_view frame,
                            const FCRxExtraParam_s& extra) override;
  const FrameUtProtocol* GetFrameUtProtocol() const override;
  std::string TrafficFileHeader() const override;
  void ReceiveTunnelData(std::uint8_t channel, std::string_view data);

  VirtualChannels* const tunnel_;
  std::atomic<bool> got_frame_{false};  // a good one, since Resynchronize
};
