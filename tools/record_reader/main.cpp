// record_reader FORMAT OUTPUT [-DNAME | -IFOLDER | OPTION]... HEADER...
//
// Reads the headers of messages and callers' records and writes what the rest of the build needs of
// them:
//   database  the XML message database; -append=FILE adds XML that no header tells
//   table     the C++ table of members; -function=NAME makes one of other records than the callers'
//   plain     the functions that work with the default handle
//   codes     the names of enumerators by their values
//   layout    rows for tests
//   exports   the names of all functions and variables, one a line
//   names     the same as the elements of a C++ array
// OUTPUT.d lists the files that were read. An output that would stay the same is left alone, so
// that nothing is built again for a changed comment.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <stdexcept>

#include "headers.h"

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

// The value of an option that begins so; empty for any other argument.
std::string OptionValue(const std::string& argument, const std::string& option) {
  return argument.starts_with(option) ? argument.substr(option.size()) : "";
}

void Run(const std::string& format, const std::string& output,
         const std::vector<std::string>& arguments) {
  std::vector<std::string> headers;
  std::vector<std::string> compiler_options;
  std::vector<std::string> read_too;
  std::string appended;
  std::string function;
  for (const std::string& argument : arguments) {
    if (const std::string file = OptionValue(argument, "-append="); !file.empty()) {
      read_too.push_back(file);
      appended += ReadFile(file);
    } else if (const std::string name = OptionValue(argument, "-function="); !name.empty()) {
      function = name;
    } else if (argument.starts_with('-')) {
      compiler_options.push_back(argument);
    } else {
      headers.push_back(argument);
    }
  }
  record_reader::Headers read =
      record_reader::ReadHeaders(headers, compiler_options, format != "exports");

  std::string text;
  if (format == "database") {
    text = MessageDatabase(read, appended);
  } else if (format == "table") {
    text = function.empty() ? RecordTable(read, headers) : MessageTable(read, headers, function);
  } else if (format == "plain") {
    text = PlainForms(read, headers);
  } else if (format == "codes") {
    text = CodeNames(read);
  } else if (format == "layout") {
    text = LayoutRows(read, headers);
  } else if (format == "exports") {
    for (const std::string& name : read.exports) text += name + "\n";
  } else if (format == "names") {
    for (const std::string& name : read.exports) text += '"' + name + "\",\n";
  } else {
    throw std::runtime_error("error: unknown format " + format);
  }

  std::string dependencies = output + ":";  // as a compiler writes them, with escaped blanks
  read.files.insert(read.files.end(), read_too.begin(), read_too.end());
  for (const std::string& file : read.files) {
    dependencies += " \\\n  ";
    for (const char letter : std::filesystem::canonical(file).string()) {
      if (letter == ' ') dependencies += '\\';
      dependencies += letter;
    }
  }
  WriteFile(output + ".d", dependencies + "\n");
  if (ReadFile(output) != text) WriteFile(output, text);
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 4) {
    std::cerr << "usage: record_reader database|table|plain|codes|layout|exports|names OUTPUT "
                 "[OPTION]... HEADER...\n";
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
