// record_reader FORMAT OUTPUT [-DNAME | -IFOLDER | -append=FILE | -function=NAME]... HEADER...
//
// Reads the headers of messages and callers' records and writes what the rest of the build needs of
// them: "database" the XML message database, "table" the C++ table of members (with -function that
// of other records than the callers'), "layout" rows for tests. OUTPUT.d lists the files that were
// read. An output that would stay the same is left alone, so that nothing is built again for a
// changed comment.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <stdexcept>

#include "Headers.h"

namespace {

std::string ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

void WriteFile(const std::string& path, const std::string& content) {
  std::ofstream file(path, std::ios::binary);
  file << content;
  file.close();
  if (!file) throw std::runtime_error("error: cannot write " + path);
}

void Run(const std::string& format, const std::string& output,
         const std::vector<std::string>& arguments) {
  std::vector<std::string> headers;
  std::vector<std::string> compiler_options;
  std::vector<std::string> read_too;
  std::string appended;
  std::string function;
  const std::string append = "-append=";
  const std::string name_function = "-function=";
  for (const std::string& argument : arguments) {
    if (argument.starts_with(append)) {
      read_too.push_back(argument.substr(append.size()));
      appended += ReadFile(read_too.back());
    } else if (argument.starts_with(name_function)) {
      function = argument.substr(name_function.size());
    } else if (argument.starts_with('-')) {
      compiler_options.push_back(argument);
    } else {
      headers.push_back(argument);
    }
  }
  record_reader::Headers read = record_reader::ReadHeaders(headers, compiler_options);

  std::string text;
  if (format == "database") {
    text = MessageDatabase(read, appended);
  } else if (format == "table") {
    text = function.empty() ? RecordTable(read, headers) : MessageTable(read, headers, function);
  } else if (format == "layout") {
    text = LayoutRows(read, headers);
  } else {
    throw std::runtime_error("error: unknown format " + format);
  }

  std::string dependencies = output + ":";
  read.files.insert(read.files.end(), read_too.begin(), read_too.end());
  for (const std::string& file : read.files) {
    dependencies += " \\\n  " + std::filesystem::canonical(file).string();
  }
  WriteFile(output + ".d", dependencies + "\n");
  if (ReadFile(output) != text) WriteFile(output, text);
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 4) {
    std::cerr << "usage: record_reader database|table|layout OUTPUT [OPTION]... HEADER...\n";
    return 2;
  }
  try {
    Run(argv[1], argv[2], {argv + 3, argv + argc});
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
