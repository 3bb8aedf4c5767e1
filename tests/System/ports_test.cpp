#include "System/ports.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "support/pty_peer.h"

namespace {

namespace fs = std::filesystem;

// The part of /sys that tells about serial ports.
class FakeSysfs {
 public:
  FakeSysfs() { fs::create_directories(root_ / "class/tty"); }
  ~FakeSysfs() { fs::remove_all(root_); }

  using Attributes = std::map<std::string, std::string>;
  void AddFolder(const std::string& path, const std::string& driver, const Attributes& files) {
    const fs::path folder = root_ / "devices" / path;
    fs::create_directories(folder);
    if (!driver.empty()) fs::create_symlink("../drivers/" + driver, folder / "driver");
    for (const auto& [name, text] : files) std::ofstream(folder / name) << text << "\n";
  }
  void AddPort(const std::string& name, const std::string& device, const std::string& type = "") {
    fs::create_directories(root_ / "class/tty" / name);
    fs::create_symlink(root_ / "devices" / device, root_ / "class/tty" / name / "device");
    if (!type.empty()) std::ofstream(root_ / "class/tty" / name / "type") << type << "\n";
  }
  void AddToUsb(const std::string& device) {
    const fs::path bus = root_ / "bus/usb/devices";
    fs::create_directories(bus);
    fs::create_symlink(root_ / "devices" / device, bus / fs::path(device).filename());
  }
  std::vector<sys::PortInfo> List() const { return sys::ListPorts(root_.string()); }
  std::vector<sys::UnservedDevice> ListUnserved() const {
    return sys::ListUnservedDevices(root_.string());
  }

 private:
  const fs::path root_ = fs::temp_directory_path() / ("velk-sysfs-" + std::to_string(getpid()));
};

TEST(PortsTest, DescribesUsbPortsForFilters) {
  FakeSysfs sysfs;
  sysfs.AddFolder("usb1/1-2", "usb",
                  {{"idVendor", "12ab"},
                   {"idProduct", "5678"},
                   {"bcdDevice", "0100"},
                   {"bNumInterfaces", " 4"},
                   {"bDeviceClass", "ef"},
                   {"serial", "SN1"},
                   {"manufacturer", "Maker"},
                   {"product", "Phone"}});
  sysfs.AddFolder("usb1/1-2/1-2:1.2", "cdc_acm",
                  {{"bInterfaceNumber", "0a"}, {"interface", "Modem diagnostics"}});
  sysfs.AddPort("ttyACM1", "usb1/1-2/1-2:1.2");
  // One function with two interfaces, as a boot ROM has it.
  sysfs.AddFolder("usb1/1-3", "usb",
                  {{"idVendor", "12ab"},
                   {"idProduct", "0003"},
                   {"bcdDevice", "0100"},
                   {"bNumInterfaces", " 2"},
                   {"bDeviceClass", "02"}});
  sysfs.AddFolder("usb1/1-3/1-3:1.0/ttyUSB0", "option1", {});
  sysfs.AddFolder("usb1/1-3/1-3:1.0", "option", {{"bInterfaceNumber", "00"}});
  sysfs.AddPort("ttyUSB0", "usb1/1-3/1-3:1.0/ttyUSB0");
  sysfs.AddFolder("pnp0/00:00", "serial", {{"id", "PNP0501"}});
  sysfs.AddPort("ttyS0", "pnp0/00:00", "4");
  sysfs.AddPort("ttyS1", "pnp0/00:00", "0");  // a place without a UART

  const auto ports = sysfs.List();
  ASSERT_EQ(ports.size(), 3u);
  EXPECT_EQ(ports[0].number, 1);
  EXPECT_EQ(ports[0].friendly_name, "Communications Port (COM1)");
  EXPECT_FALSE(ports[0].usb);

  EXPECT_EQ(ports[1].device, "/dev/ttyACM1");
  EXPECT_EQ(ports[1].friendly_name, "Modem diagnostics (COM102)");
  EXPECT_EQ(ports[1].hardware_ids,
            (std::vector<std::string>{"USB\\VID_12AB&PID_5678&REV_0100&MI_0A",
                                      "USB\\VID_12AB&PID_5678&MI_0A"}));
  EXPECT_EQ(ports[1].instance_id, "USB\\VID_12AB&PID_5678&MI_0A\\SN1");
  EXPECT_EQ(ports[1].service, "cdc_acm");
  EXPECT_EQ(ports[1].location, "1-2");
  EXPECT_EQ(ports[1].manufacturer, "Maker");

  EXPECT_EQ(ports[2].number, 201);
  EXPECT_EQ(ports[2].service, "option");
  EXPECT_EQ(ports[2].instance_id, "USB\\VID_12AB&PID_0003\\1-3");
}

TEST(PortsTest, ListsUsbFunctionsWithoutADriver) {
  FakeSysfs sysfs;
  sysfs.AddFolder("1-2", "usb",
                  {{"idVendor", "12ab"},
                   {"idProduct", "5678"},
                   {"bcdDevice", "0100"},
                   {"bNumInterfaces", " 1"},
                   {"product", "Phone"}});
  sysfs.AddFolder("1-2/1-2:1.0", "", {{"bInterfaceNumber", "00"}});
  sysfs.AddFolder("1-2/1-2:1.1", "cdc_acm", {{"bInterfaceNumber", "01"}});
  for (const char* device : {"1-2", "1-2/1-2:1.0", "1-2/1-2:1.1"}) sysfs.AddToUsb(device);

  const auto unserved = sysfs.ListUnserved();
  ASSERT_EQ(unserved.size(), 1u);
  EXPECT_EQ(unserved[0].description, "Phone");
  EXPECT_EQ(unserved[0].hardware_id, "USB\\VID_12AB&PID_5678&REV_0100");
}

TEST(PortsTest, NumbersNameDevicesBothWays) {
  const std::pair<int, const char*> cases[] = {{1, "/dev/ttyS0"},     {100, "/dev/ttyS99"},
                                               {101, "/dev/ttyACM0"}, {200, "/dev/ttyACM99"},
                                               {201, "/dev/ttyUSB0"}, {1234, "/dev/ttyUSB1033"}};
  for (const auto& [number, device] : cases) {
    EXPECT_EQ(sys::PortDevice(number), device);
    EXPECT_EQ(sys::PortNumber(device), number);
  }
  EXPECT_EQ(sys::PortDevice(0), "");
  for (const char* device : {"/dev/ttyS100", "/dev/ttyACM100", "/dev/ttyS", "/dev/ttyS1x", "ttyS1"})
    EXPECT_EQ(sys::PortNumber(device), std::nullopt) << device;
}

TEST(PortsTest, RegisteredPortIsListedWhileItsDeviceExists) {
  PtyPeer peer;
  sys::PortInfo port;
  port.device = peer.Device();
  sys::RegisterPort(77, &port);
  EXPECT_EQ(sys::PortDevice(77), peer.Device());
  EXPECT_EQ(sys::PortNumber(peer.Device()), 77);
  const auto listed = [] {
    const auto ports = sys::ListPorts("/nowhere");
    return ports.size() == 1 && ports[0].number == 77;
  };
  EXPECT_TRUE(listed());
  peer.HangUp();
  EXPECT_FALSE(listed());
  sys::RegisterPort(77, nullptr);
  EXPECT_EQ(sys::PortDevice(77), "/dev/ttyS76");
}

}  // namespace
