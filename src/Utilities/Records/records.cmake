# What the build makes from the headers of messages and callers' records.
velk_read_records(table records.cpp include/velk/*.h include/velk/*/*.h include/sp_velk/*.h
                  messages/ap/unexported.h)
target_sources(Utilities PRIVATE ${CMAKE_CURRENT_BINARY_DIR}/records.cpp)

velk_read_records(codes code_names.inc messages/modem/codes/*.h messages/ap/codes/*.h)
target_sources(Utilities PRIVATE ${CMAKE_CURRENT_BINARY_DIR}/code_names.inc)
set_property(SOURCE Utilities/Primitive/ft_names.cpp
             APPEND PROPERTY INCLUDE_DIRECTORIES ${CMAKE_CURRENT_BINARY_DIR})

velk_read_records(database modem.xml messages/modem/*.h include/velk/*.h include/velk/*/*.h)
velk_read_records(database ap.xml messages/ap/*.h include/sp_velk/*.h include/velk/types.h)
velk_write_container(modem.xml modem.db)
velk_write_container(ap.xml ap.db)

# The databases are embedded by an object library of its own, which the shared library and the tests
# link: a tool that makes a database from these floors would otherwise wait for its own output.
set(embedded ${CMAKE_CURRENT_SOURCE_DIR}/Utilities/Records/embedded.S)
add_library(Resources OBJECT ${embedded})
foreach(database IN ITEMS MODEM_DB=modem.db MODEM_XML=modem.xml AP_DB=ap.db AP_XML=ap.xml)
  string(REPLACE "=" ";" pair ${database})
  list(GET pair 0 name)
  list(GET pair 1 file)
  target_compile_definitions(Resources PRIVATE VELK_${name}="${CMAKE_CURRENT_BINARY_DIR}/${file}")
  set_property(SOURCE ${embedded} APPEND PROPERTY OBJECT_DEPENDS
                                                  ${CMAKE_CURRENT_BINARY_DIR}/${file})
endforeach()

include(GNUInstallDirs)
file(RELATIVE_PATH data_folder ${CMAKE_INSTALL_FULL_LIBDIR} ${CMAKE_INSTALL_FULL_DATADIR}/velk/)
set_property(SOURCE Utilities/DataLibraryWrapper/data_folder.cpp
             APPEND PROPERTY COMPILE_DEFINITIONS VELK_DATA_FOLDER="${data_folder}/")
