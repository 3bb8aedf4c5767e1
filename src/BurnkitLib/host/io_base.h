// One byte stream over a file or over a caller's buffer.
#pragma once

#include <cstdint>
#include <cstdio>
#include <memory>
#include <string>

namespace burnkit {

// Results: 0 success; 1 the stream couldn't be opened; 2 invalid arguments; 3 the end is reached;
// 4 the operating system refuses (a full disk, a removed device).
class IO_Base {
 public:
  virtual ~IO_Base() = default;

  bool IsOK() const { return m_bOK; }

  // They transfer as much as there is and tell how much that was.
  virtual uint32_t Read(void* buf, uint32_t len_to_read, uint32_t* p_read_len) = 0;
  virtual uint32_t Write(const void* buf, uint32_t len_to_write, uint32_t* p_written_len) = 0;
  virtual uint32_t Seek(uint64_t offset) = 0;  // from the start
  virtual uint64_t Tell() const = 0;
  virtual uint64_t GetLength() const = 0;  // when it was opened
  virtual bool IsEnd() const = 0;
  // Everything written has reached its place. Whoever writes asks before it reports success.
  virtual uint32_t Flush() { return 0; }

 protected:
  bool m_bOK = false;
};

// `mode` as fopen has it. An empty file can't be opened for reading.
class IO_FILE : public IO_Base {
 public:
  IO_FILE(const std::string& filepath, const char* mode);

  uint32_t Read(void* buf, uint32_t len_to_read, uint32_t* p_read_len) override;
  uint32_t Write(const void* buf, uint32_t len_to_write, uint32_t* p_written_len) override;
  uint32_t Seek(uint64_t offset) override;
  uint64_t Tell() const override;
  uint64_t GetLength() const override { return m_filelength; }
  bool IsEnd() const override;
  uint32_t Flush() override;

 private:
  struct Close {
    void operator()(std::FILE* file) const { std::fclose(file); }
  };
  std::unique_ptr<std::FILE, Close> m_fp;
  bool m_ReadMode = true;
  uint64_t m_filelength = 0;
};

// The buffer stays the caller's.
class IO_BUFFER : public IO_Base {
 public:
  IO_BUFFER(void* buf, uint64_t len);

  uint32_t Read(void* buf, uint32_t len_to_read, uint32_t* p_read_len) override;
  uint32_t Write(const void* buf, uint32_t len_to_write, uint32_t* p_written_len) override;
  uint32_t Seek(uint64_t offset) override;
  uint64_t Tell() const override { return m_offset; }
  uint64_t GetLength() const override { return m_buf_len; }
  bool IsEnd() const override { return m_offset >= m_buf_len; }

 private:
  uint8_t* const m_buf;
  const uint64_t m_buf_len;
  uint64_t m_offset = 0;
};

}  // namespace burnkit
